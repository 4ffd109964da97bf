import { type ResultSummary, resultText } from "~/lib/practice/result/result-summary.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { tell } from "~/lib/tell.ts";
import { copyText } from "~/lib/words/share-text.ts";

/** Copies the result and shows whether that worked. */
export async function copyResult(result: TestResult, summary: ResultSummary) {
  try {
    await copyText(resultText(result, summary));
    tell.success("Result copied");
    return true;
  } catch {
    tell.error("Could not copy the result");
    return false;
  }
}
