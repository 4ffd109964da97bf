import { detectWeakness } from "~/lib/practice/history/statistics.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { counted } from "~/lib/words/counted.ts";
import { el, fill } from "../../../../core/element.ts";
import { loadBundleFacts } from "./bundle-facts.ts";

/** Names the weakest subject of the latest tests. The button calls `choose` with it. */
export function insightCard(history: TestResult[], choose: (subject: string) => void) {
  const card = el("section", { ariaLabel: "AI Insight" });
  const weak = detectWeakness(history);
  if (weak) void suggest(weak);
  else {
    fill(
      card,
      el("p", { className: "label quiet" }, "⚡ AI Insight"),
      el("h2", { className: "lead" }, "Take more tests to unlock insights."),
      el("p", { className: "note" }, "Your weakness areas will appear here after you complete a few tests."),
    );
  }
  return card;

  async function suggest({ subject, avg, sampleSize }: NonNullable<typeof weak>) {
    card.append(
      el("p", { className: "label quiet" }, `⚡ Based on your last ${counted(sampleSize, "test")}`),
      el(
        "h2",
        { className: "lead" },
        "You're consistently weaker in ",
        el("span", { className: "marked" }, subject),
        ` (${avg}% avg).`,
      ),
    );
    const { total } = await loadBundleFacts(subject);
    const count = total === 0 ? 25 : Math.min(25, Math.max(10, total));
    card.append(
      // In an examination, students have about 43 seconds for a question.
      el(
        "p",
        { className: "note" },
        `Recommended session: ${count} questions, ~${Math.round(0.72 * count)} mins.`,
      ),
      el("button", { className: "action compact", onclick: () => choose(subject) }, `Start → ${count} Qs`),
    );
  }
}
