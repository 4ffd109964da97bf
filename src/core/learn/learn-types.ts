import { isTeaching } from "~/lib/lessons/item-kinds.ts";

/** The kinds of lesson items that these pages know, as their content numbers them. */
const ComponentKind = {
  Overview: 1,
  Definition: 2,
  FillBlank: 3,
  Matrix: 4,
  MCQ: 5,
  BlurReveal: 6,
  Chain: 7,
  OddOneOut: 8,
  FactMyth: 9,
  Sequence: 10,
  Numeric: 11,
  Hotspot: 12,
} as const;

export type KindName = keyof typeof ComponentKind;

export const LearnTypes = {
  ComponentKind,
  /** They only teach, so nothing that the student does in them says what she can do. */
  TEACHING_KINDS: Object.values(ComponentKind).filter(isTeaching),
  isGradedKind: (kind: unknown) => !isTeaching(kind),
};
