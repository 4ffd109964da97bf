import type { LessonStep, StepKind } from "#common/learn/documents.ts";

const STEP_KIND_LABEL: Record<StepKind, string> = {
  why: "Goal",
  warmup: "Warm-up",
  explain: "Learn",
  predict: "Predict",
  example: "Example",
  yourturn: "Your turn",
  mistake: "Find the mistake",
  check: "Check",
  wrapup: "Wrap-up",
};

/** What a step is for; nothing when its title says so already. */
export function kindLabel({ kind, title }: LessonStep) {
  const label = STEP_KIND_LABEL[kind];
  return label?.toLowerCase() === title.trim().toLowerCase() ? undefined : label;
}
