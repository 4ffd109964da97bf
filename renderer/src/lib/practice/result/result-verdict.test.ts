import { expect, test } from "vitest";
import { resultVerdict } from "./result-verdict.ts";

test.each([
  [0, 0, 0, "Nothing was marked."],
  [3, 1, 6, "You answered 4 of 10, so this is not your real score yet."],
  [10, 0, 0, "Every question right."],
  [19, 1, 0, "Only 1 to put right."],
  [6, 2, 2, "You have most of this paper. 4 to put right."],
  [5, 0, 5, "Part of this paper is yours. The rest is marked below."],
  [39, 61, 0, "This one was hard. The marks below show where to start."],
])("%i right, %i wrong and %i blank: %s", (correct, wrong, blank, verdict) => {
  const total = correct + wrong + blank;
  const pct = total && Math.round((100 * correct) / total);
  expect(resultVerdict({ total, correct, wrong, blank, pct, flagged: 0, hasQuestions: true })).toBe(verdict);
});
