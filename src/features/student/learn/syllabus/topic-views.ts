import { el, icon } from "../../../../core/element.ts";
import { groupByPart, type SyllabusTopic, shortPart } from "./syllabus-rows.ts";

const ACCENT_COLORS = [
  "#3b82f6",
  "#22a35a",
  "#e0a800",
  "#9355e8",
  "#e04848",
  "#ee7b1c",
  "#14a098",
  "#5b5fe8",
];
const MAX_TAGS = 4;
const LONGEST_CONTENT = 80;

export function listView(topics: SyllabusTopic[], body: string) {
  if (topics.length === 0) {
    return el(
      "p",
      { className: "quiet nothing" },
      `No syllabus data for ${body.toUpperCase()}.\nTry selecting a different exam body above.`,
    );
  }
  return [...groupByPart(topics)].map(([part, inPart], group) =>
    el(
      "section",
      { className: "part" },
      part && el("h2", { className: "label quiet" }, part),
      inPart.map((topic, place) => accordion(topic, ACCENT_COLORS[(3 * group + place) % 8] ?? "")),
    ),
  );
}

const accordion = ({ id, topic, content, subtopics, objectives }: SyllabusTopic, accent: string) =>
  el(
    "details",
    { style: { "--accent-bar": accent }, dataset: { topic: id } },
    el(
      "summary",
      {},
      el("b", { className: "strong grow" }, topic),
      subtopics.length > 0 && el("span", { className: "note" }, `${subtopics.length} subtopics`),
      icon("chevron-down", "quiet"),
    ),
    el(
      "div",
      { className: "about-topic" },
      content && el("p", { className: "reading" }, content),
      subtopics.length > 0 && [
        el("h3", { className: "label" }, "Topics covered"),
        el("ul", { className: "bullets" }, items(subtopics)),
      ],
      objectives.length > 0 && [
        el("h3", { className: "label" }, "Learning objectives"),
        el("ol", { className: "numbers" }, items(objectives)),
      ],
    ),
  );

const items = (texts: string[]) => texts.map((text) => el("li", {}, text));

export function cardsView(topics: SyllabusTopic[]) {
  if (topics.length === 0) return el("p", { className: "quiet nothing" }, "No data yet.");
  return topics.map(({ topic, part, content, subtopics, objectives }, place) => {
    const rest = subtopics.length - MAX_TAGS;
    const summary = objectives[0] || content.slice(0, LONGEST_CONTENT);
    return el(
      "article",
      {},
      el("span", { className: "lozenge" }, place + 1),
      part && el("p", { className: "note" }, shortPart(part)),
      el("h2", { className: "lead" }, topic),
      subtopics.length > 0 &&
        el(
          "ul",
          { className: "tags" },
          subtopics.slice(0, MAX_TAGS).map((subtopic) => el("li", { className: "pill" }, subtopic)),
          rest > 0 && el("li", { className: "pill" }, `+${rest}`),
        ),
      summary && el("p", { className: "quiet clamped" }, `${summary}…`),
    );
  });
}
