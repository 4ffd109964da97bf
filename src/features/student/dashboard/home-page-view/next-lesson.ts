import { getTestHistory } from "~/lib/practice/history/history.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { type LearningPathNode, lpBuildNodes, lpTheme, nodeToShow, progressLine } from "./learning-path.ts";

const card = el("div");

/** The card with the student's next lesson. */
export const continueLearning = el(
  "section",
  { className: "learning" },
  el(
    "div",
    { className: "line" },
    el("h2", { className: "lead grow" }, "Continue Learning"),
    el("a", { className: "link", href: addressOf("learn") }, "All subjects"),
  ),
  card,
);

renderLearningPath();
// The student may have completed a lesson in another window.
window.addEventListener("focus", renderLearningPath);
document.addEventListener("visibilitychange", () => document.hidden || renderLearningPath());

function renderLearningPath() {
  const node = nodeToShow(lpBuildNodes());
  fill(card, node ? lessonCard(node) : nothingDownloaded());
}

function lessonCard(node: LearningPathNode) {
  const { subject, pct } = node;
  const { accent, icon: drawing } = lpTheme(subject);
  const { title, button, href } = nextOf(node);
  return el(
    "div",
    { className: "next", style: { "--subject": accent } },
    el("span", { className: "tile" }, icon(drawing)),
    el(
      "div",
      { className: "grow" },
      el("p", { className: "label of" }, subject),
      el("h3", { className: `title ${titleFace(title)}` }, el("span", { className: "marked" }, title)),
      el(
        "p",
        { className: "line" },
        // A minimum width, so that the bar is visible at 0% too.
        el("span", { className: "progress" }, el("i", { style: { width: `${Math.max(pct, 2)}%` } })),
        el("b", { className: "label" }, `${pct}%`),
      ),
      el("p", { className: "note" }, progressLine(node, getTestHistory(), new Date())),
    ),
    button && el("a", { className: "action primary", href }, button, icon("arrow-right")),
  );
}

function nextOf({ subject, total, current, placementDone }: LearningPathNode) {
  if (total === 0) return { title: "Lessons are being prepared" };
  if (!current) {
    const title = `You mastered all ${total} lessons`;
    return { title, button: "Review", href: addressOf("modules", { subject }) };
  }
  return placementDone
    ? { title: current.title, button: "Resume", href: addressOf("lesson", { id: current.id }) }
    : { title: current.title, button: "Start", href: addressOf("placementQuiz", { subject }) };
}

function nothingDownloaded() {
  return el(
    "div",
    { className: "next" },
    el("p", { className: "grow quiet" }, "No learning subjects downloaded yet"),
    el("a", { className: "action primary", href: addressOf("downloadManager") }, "Download subjects"),
  );
}
