import { counted } from "~/lib/words/counted.ts";
import { isNear, type Needs } from "./daily-tasks.ts";

/** Suggests what to plan for: the exam if it is near, or else the weakest subject. */
export function planningSuggestion({ weak: [weakest], exam }: Pick<Needs, "weak" | "exam">) {
  if (isNear(exam)) {
    return {
      headline: `${counted(exam.days, "day")} until ${exam.name}`,
      text: weakest
        ? `Focus your remaining time on ${weakest.name} (${weakest.pct}%) — it's your weakest area.`
        : "Keep your daily streak going and review flashcards regularly.",
    };
  }
  if (weakest) {
    return {
      headline: `${weakest.name} needs the most attention`,
      text: `You're averaging ${weakest.pct}% there. A focused 20-question session today would help close the gap.`,
    };
  }
  return {
    headline: "Your plan is looking healthy",
    text: "No weak subjects detected yet — keep testing regularly so Plan can start prioritising for you.",
  };
}
