/*
 * Builds the section of today's tasks with a link to the plan page. The tasks are read once, while
 * the module loads, so the section shows their state at that moment.
 */
import { getTodaysTasks } from "~/lib/home/dashboard-stats.ts";
import { addressOf } from "../../../../core/address.ts";
import { el } from "../../../../core/element.ts";

/**
 * Limits the list only; the line above it counts all pending tasks.
 */
const MAX_TITLES = 4;

/** Read-only: students add and complete tasks on the plan page. */
export const todaysTasks = el(
  "section",
  { className: "section" },
  el(
    "div",
    { className: "line" },
    el("h2", { className: "lead grow" }, "Today's Tasks"),
    el("a", { className: "link", href: addressOf("plan") }, "Open Plan"),
  ),
  renderPlannerWidget(),
);

function renderPlannerWidget() {
  const tasks = getTodaysTasks();
  const pending = tasks.filter(({ completed }) => !completed);
  // Tests all tasks, not just the pending ones, so that a finished day gets "All done" instead of
  // this hint.
  if (tasks.length === 0) {
    return [
      el("p", { className: "strong first" }, "No tasks yet"),
      el(
        "p",
        { className: "note" },
        "Open Plan to auto-build today’s schedule from your weak topics and exam date.",
      ),
    ];
  }
  // With 6 tasks, 1 of them completed, the note says "5 of 6" and the list shows the first 4.
  return [
    el("p", { className: "note" }, `${pending.length} of ${tasks.length} remaining today`),
    pending.length === 0
      ? el("p", { className: "strong first" }, "All done for today 🎉")
      : el(
          "ul",
          { className: "rows" },
          pending
            .slice(0, MAX_TITLES)
            .map(({ title }) => el("li", {}, el("i", { className: "checkbox" }), el("span", {}, title))),
        ),
  ];
}
