import { type ResultSummary, resultText } from "~/lib/practice/result/result-summary.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { copyText, shareText } from "~/lib/words/share-text.ts";
import { toast } from "../../../../shared/components/ui/toast.ts";

const SLOGAN = "I practise for my exams with Vazuzevu 🇳🇬";

/** Copies the text to the clipboard if the student closes the system's share dialog. */
export async function shareResult(result: TestResult, summary: ResultSummary) {
  const text = resultText(result, summary, "📊 My Vazuzevu Result", SLOGAN);
  const outcome = await shareText(text, { title: "My Vazuzevu Result" });
  if (outcome === "shared") return;
  const isCopied = outcome === "copied" || (await isWritten(text));
  toast(isCopied ? "Result copied to clipboard" : "Could not share result");
}

const isWritten = (text: string) =>
  copyText(text).then(
    () => true,
    () => false,
  );
