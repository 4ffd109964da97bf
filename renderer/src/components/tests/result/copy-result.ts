import { toast } from "sonner";
import { copyText } from "~/lib/share-text.ts";
import { type ResultSummary, resultText } from "~/lib/tests/result-summary.ts";
import type { TestResult } from "~/lib/tests/results.ts";

/** Tells whether the clipboard has it. */
export async function copyResult(result: TestResult, summary: ResultSummary) {
  try {
    await copyText(resultText(result, summary));
    toast.success("Result copied");
    return true;
  } catch {
    toast.error("Could not copy the result");
    return false;
  }
}
