import { questionPreview } from "~/lib/practice/question-preview.ts";
import { passesFilter, type ReviewFilter } from "~/lib/practice/result/result-summary.ts";
import { flattenResultQuestions, type ResultQuestion, type TestResult } from "~/lib/practice/results.ts";
import { type AnswerStatus, getAnswerStatus } from "~/lib/practice/stored-question.ts";
import { type Child, el, fill, icon } from "../../../../core/element.ts";
import { pills } from "../../../../shared/components/ui/pills.ts";
import { openQuestions } from "./question-dialog.ts";

const FILTERS: Record<string, ReviewFilter> = {
  All: "all",
  Wrong: "wrong",
  Correct: "correct",
  Skipped: "unanswered",
};

/** Lists every question of the latest test, with a filter for right, wrong and unanswered ones. */
export function questionReview(latest: TestResult | null) {
  const all = latest ? flattenResultQuestions(latest) : [];
  const rows = all.map((asked, at) => ({ asked, number: at + 1 }));
  const list = el("div", { className: "rows questions" });
  const none =
    latest && all.length === 0
      ? "The questions of this test are no longer kept."
      : "No questions match this filter.";

  function draw(filter: ReviewFilter) {
    const shown = rows.filter(({ asked }) => passesFilter(filter, asked.q));
    const questions = shown.map(({ asked }) => asked);
    fill(
      list,
      shown.length === 0 && el("p", { className: "quiet" }, none),
      shown.map(({ asked, number }, at) => row(asked, number, () => openQuestions(questions, at))),
    );
  }
  if (latest) draw("all");
  else fill(list, el("p", { className: "quiet" }, "Take a test to review questions here."));

  return el(
    "section",
    { className: "section" },
    el("h2", { className: "lead" }, "Question Review"),
    pills("Review Actions", Object.keys(FILTERS), "All", (name) => draw(FILTERS[name] ?? "all")).element,
    list,
  );
}

const MARKS: Record<AnswerStatus, { look: string; sign: () => Child; words: string }> = {
  correct: { look: "right", sign: () => icon("check"), words: "Correct" },
  wrong: { look: "wrong", sign: () => icon("x"), words: "Wrong" },
  unanswered: { look: "", sign: () => "•", words: "Skipped" },
};

function row({ subName, q }: ResultQuestion, number: number, open: () => void) {
  const { look, sign, words } = MARKS[getAnswerStatus(q)];
  return el(
    "button",
    { onclick: open },
    el("span", { className: `lozenge ${look}`, title: words }, sign()),
    el("span", { className: "note subject-name" }, subName),
    el("span", { className: "grow preview" }, questionPreview(q.text).slice(0, 120)),
    el("span", { className: "note" }, `Q${number}`),
  );
}
