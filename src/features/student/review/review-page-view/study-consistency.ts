import { computeConsistency } from "~/lib/practice/history/statistics.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { el } from "../../../../core/element.ts";

const TALLEST = 56;
const LOWEST = 14;

export function studyConsistency(history: TestResult[]) {
  const { days, streak } = computeConsistency(history);
  const most = Math.max(1, ...days.map(({ count }) => count));
  return el(
    "section",
    { className: "section line" },
    el(
      "div",
      { className: "grow" },
      el("h2", { className: "lead" }, "Study Consistency"),
      el("p", { className: "note" }, "Tests taken over the last 7 days"),
    ),
    el(
      "ol",
      { className: "week" },
      days.map(({ label, count }) => {
        const height = count > 0 ? Math.max(LOWEST, Math.round((TALLEST * count) / most)) : 4;
        return el(
          "li",
          { className: count > 0 ? "active" : "" },
          count > 0 && el("b", { className: "label" }, count),
          el("i", { style: { height: `${height}px` } }),
          el("span", { className: "note" }, label),
        );
      }),
    ),
    streak > 0 &&
      el(
        "p",
        { className: "streak" },
        el("b", { className: "title" }, streak),
        el("span", { className: "note" }, "day streak"),
      ),
  );
}
