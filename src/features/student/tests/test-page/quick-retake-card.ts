import { fmtRelativeDate } from "~/lib/practice/result/result-labels.ts";
import { historyItemPct, sumOf, type TestResult } from "~/lib/practice/results.ts";
import { buildQuickRetakeSession } from "~/lib/practice/session-builders.ts";
import { el } from "../../../../core/element.ts";
import { startTest } from "../../../../shared/services/start-test.ts";

/** Lets the student repeat recent tests with new questions. */
export const quickRetakeCard = (history: TestResult[]) =>
  el(
    "section",
    {},
    el("h2", { className: "lead" }, "Quick Re-take"),
    history.length === 0 && el("p", { className: "note" }, "No tests taken yet."),
    el("div", { className: "rows" }, history.slice(0, 3).map(retake)),
  );

function retake(result: TestResult) {
  const { mode, subjects, timestamp } = result;
  const details = [
    `${sumOf(subjects).total} Qs`,
    fmtRelativeDate(timestamp, Date.now(), 2),
    `${historyItemPct(result)}%`,
  ];
  const session = () => ({ ...buildQuickRetakeSession(result), mode: mode || "exam", examBody: "UTME" });
  return el(
    "button",
    { onclick: () => startTest(session()) },
    el(
      "span",
      { className: "grow" },
      el("b", { className: "strong" }, subjects.map(({ name }) => name).join(" + ")),
      el("span", { className: "note" }, details.filter(Boolean).join(" • ")),
    ),
  );
}
