import { getLastTestResult, getTestHistory } from "~/lib/practice/history/history.ts";
import { buildRetakeSession } from "~/lib/practice/session-builders.ts";
import { el, show } from "../../../../core/element.ts";
import { ZadadoviDodidez } from "../../../../shared/services/historySync.ts";
import { startTest } from "../../../../shared/services/start-test.ts";
import { keyMetrics } from "./key-metrics.ts";
import { latestResult, noResult } from "./latest-result.ts";
import { progress } from "./progress.ts";
import { questionReview } from "./question-review.ts";
import { recentTests } from "./recent-tests.ts";
import { studyConsistency } from "./study-consistency.ts";
import { weakSubjects } from "./weak-subjects.ts";

const latest = getLastTestResult();
const history = getTestHistory();

show(
  el(
    "main",
    { className: "page" },
    el(
      "header",
      { className: "line" },
      el(
        "div",
        { className: "grow" },
        el("p", { className: "note" }, "Analytics"),
        el("h1", { className: "title" }, "Performance & Review"),
      ),
      latest && el("button", { className: "action compact", onclick: retakeTest }, "Retake Full Test"),
    ),
    latest ? latestResult(latest) : noResult(),
    weakSubjects(history),
    keyMetrics(history),
    progress(history),
    studyConsistency(history),
    recentTests(history),
    questionReview(latest),
  ),
);
// Leaving the test page interrupts its upload, which sends one subject after the other.
void ZadadoviDodidez.flush();

function retakeTest() {
  if (latest) void startTest({ ...buildRetakeSession(latest), mode: latest.mode || "exam" });
}
