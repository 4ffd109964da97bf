import type { ResultSummary } from "./result-summary.ts";

/** Returns one sentence that sums up a result. */
export function resultVerdict({ total, wrong, blank, pct, hasQuestions }: ResultSummary) {
  const missed = wrong + blank;
  if (total === 0) return "Nothing was marked.";
  if (blank > total / 2)
    return `You answered ${total - blank} of ${total}, so this is not your real score yet.`;
  if (missed === 0) return "Every question right.";
  if (pct >= 85) return `Only ${missed} to put right.`;
  if (pct >= 60) return `You have most of this paper. ${missed} to put right.`;
  if (pct >= 40) return `Part of this paper is yours.${hasQuestions ? " The rest is marked below." : ""}`;
  return `This one was hard.${hasQuestions ? " The marks below show where to start." : ""}`;
}
