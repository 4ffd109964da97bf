import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { computeSubjectPerf } from "~/lib/practice/history/statistics.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { el, fill } from "../../../../core/element.ts";
import { choiceList } from "../../../../shared/components/ui/choice-list.ts";
import { scoreBar } from "./score-bar.ts";
import { bandOf } from "./score-words.ts";
import { topicScores } from "./topic-scores.ts";

export const progress = (history: TestResult[]) =>
  el(
    "section",
    { className: "section" },
    el("h2", { className: "lead" }, "Progress"),
    el("div", { className: "halves" }, bySubject(history), topicHeatmap(history)),
  );

function bySubject(history: TestResult[]) {
  const subjects = computeSubjectPerf(history);
  return el(
    "section",
    {},
    el("h3", { className: "strong" }, "Performance by Subject"),
    subjects.length === 0 && el("p", { className: "quiet" }, "No test data yet."),
    el(
      "ul",
      {},
      subjects.map(({ name, pct }) => scoreBar(name, pct, bandOf(pct))),
    ),
  );
}

const LEGEND = { Weak: "wrong", Fair: "warm", Good: "right" };

function topicHeatmap(history: TestResult[]) {
  const cells = el("ul", { className: "heatmap" });
  const choices = ["", ...getPlanSubjects()].map((name) => [name, name || "All Subjects"] as const);

  function draw(subject: string) {
    const topics = topicScores(history, subject);
    fill(
      cells,
      topics.length === 0 &&
        el("li", { className: "quiet" }, "No topic data yet. Complete some tests to see your heatmap."),
      topics.map(({ topic, pct }) =>
        el(
          "li",
          { className: `cell ${bandOf(pct)}`, title: `${topic}: ${pct}%` },
          el("span", { className: "label" }, topic),
          el("b", {}, `${pct}%`),
        ),
      ),
    );
  }
  draw("");

  return el(
    "section",
    {},
    el(
      "div",
      { className: "line" },
      el("h3", { className: "strong grow" }, "Topic Heatmap"),
      choiceList("Subject", "subject", choices, "", draw),
    ),
    cells,
    el(
      "p",
      { className: "note legend" },
      Object.entries(LEGEND).map(([words, tone]) => el("span", {}, el("i", { className: tone }), words)),
    ),
  );
}
