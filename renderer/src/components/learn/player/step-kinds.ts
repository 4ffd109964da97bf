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

/** Returns a label for the kind of step; undefined if its title says the same. */
export function kindLabel({ kind, title }: LessonStep) {
  const label = STEP_KIND_LABEL[kind];
  return label?.toLowerCase() === title.trim().toLowerCase() ? undefined : label;
}
