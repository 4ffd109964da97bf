import { detectWeakness } from "~/lib/practice/history/statistics.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { counted } from "~/lib/words/counted.ts";
import { type Child, el, fill } from "../../../../core/element.ts";
import { loadBundleFacts } from "./bundle-facts.ts";

interface Targeted {
  /** Resolves when the card for targeted practice is ready. */
  ready: Promise<unknown>;
  /** Leads to that card, with this subject if there is one. */
  choose(subject?: string): void;
}

/** Names the weakest subject of the latest tests. The button leads to targeted practice. */
export function insightCard(history: TestResult[], { ready, choose }: Targeted) {
  const card = el("section", { ariaLabel: "AI Insight" });
  draw({
    label: "⚡ Analysing your history...",
    title: ["Practice your weakest subject", el("br"), "to close the gap fast."],
    text: "Take more tests to get personalised suggestions.",
  });
  void ready.then(async () => draw(await insightOf(detectWeakness(history))));
  return card;

  function draw({ label, title, text, subject, button = "Start Targeted Practice" }: Insight) {
    fill(
      card,
      el("p", { className: "label quiet" }, label),
      el("h2", { className: "lead" }, title),
      el("p", { className: "note" }, text),
      el("button", { className: "action compact", name: "practise", onclick: () => choose(subject) }, button),
    );
  }
}

interface Insight {
  label: string;
  title: Child[];
  text: string;
  subject?: string;
  button?: string;
}

async function insightOf(weak: ReturnType<typeof detectWeakness>): Promise<Insight> {
  if (!weak) {
    return {
      label: "⚡ AI Insight",
      title: ["Take more tests to unlock insights."],
      text: "Your weakness areas will appear here after you complete a few tests.",
    };
  }
  const { subject, avg, sampleSize } = weak;
  const { total } = await loadBundleFacts(subject);
  const count = total === 0 ? 25 : Math.min(25, Math.max(10, total));
  return {
    label: `⚡ Based on your last ${counted(sampleSize, "test")}`,
    title: [
      "You're consistently weaker in ",
      el("span", { className: "marked" }, subject),
      ` (${avg}% avg).`,
    ],
    // In an examination, students have about 43 seconds for a question.
    text: `Recommended session: ${count} questions, ~${Math.round(0.72 * count)} mins.`,
    subject,
    button: `Start → ${count} Qs`,
  };
}
