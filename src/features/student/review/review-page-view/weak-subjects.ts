import { getWeakSubjects } from "~/lib/practice/history/statistics.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { buildReinforceWeakSession } from "~/lib/practice/session-builders.ts";
import { el, icon } from "../../../../core/element.ts";
import { startTest } from "../../../../shared/services/start-test.ts";

/** Suggests practice for the subjects with the lowest scores in the whole history. */
export function weakSubjects(history: TestResult[]) {
  const weakest = getWeakSubjects(history).slice(0, 4);
  if (weakest.length === 0) return null;
  const reinforce = () => startTest(buildReinforceWeakSession(weakest));
  return el(
    "section",
    { className: "line weak" },
    icon("target", "quiet"),
    el(
      "div",
      { className: "grow" },
      el("h2", { className: "strong" }, "Reinforce your weak subjects"),
      el("p", { className: "note" }, weakest.map(({ name, pct }) => `${name} (${pct}%)`).join(" · ")),
    ),
    el("button", { className: "action compact", onclick: reinforce }, "Practice Now"),
  );
}
