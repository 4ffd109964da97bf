import { titleFace } from "~/lib/words/title-face.ts";
import { el, fill } from "../../../../core/element.ts";
import type { SyllabusTopic } from "./syllabus-rows.ts";

/** A panel with a topic's details that slides in on the right side of the map. */
export function topicDetail(onClose: () => void) {
  const close = el("button", { className: "icon-button", title: "Close", onclick: onClose }, "×");
  const content = el("div", {});
  const element = el(
    "aside",
    { className: "detail", inert: true },
    el("header", { className: "line" }, el("h2", { className: "label quiet grow" }, "Topic Detail"), close),
    content,
  );
  return {
    element,
    open(topic: SyllabusTopic, hue: number) {
      element.className = `detail hue-${hue} open`;
      element.inert = false;
      fill(content, ...textsOf(topic));
      element.scrollTop = 0;
      close.focus({ preventScroll: true });
    },
    close() {
      element.classList.remove("open");
      element.inert = true;
    },
    /** Returns true if the wheel event's target is in the panel and the panel can scroll. */
    scrolls: (target: EventTarget | null) =>
      element.contains(target as Node) && element.scrollHeight > element.clientHeight,
  };
}

const textsOf = ({ topic, content, subtopics, objectives }: SyllabusTopic) => [
  el("h3", { className: `lead ${titleFace(topic)}` }, topic),
  content && el("p", { className: "about" }, content),
  subtopics.length > 0 && [
    el("h4", { className: "label" }, "Topics Covered"),
    el("ol", { className: "covered" }, numbered(subtopics)),
  ],
  objectives.length > 0 && [
    el("h4", { className: "label" }, "Learning Objectives"),
    el("ol", {}, numbered(objectives)),
  ],
];

const numbered = (texts: string[]) => texts.map((text, place) => el("li", {}, `${place + 1}. ${text}`));
