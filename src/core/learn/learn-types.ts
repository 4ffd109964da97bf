import { isTeaching } from "~/lib/lessons/item-kinds.ts";

/** Kinds of lesson items, by their numbers in the content. */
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
  /** Kinds that only teach, so that their results don't count towards mastery. */
  TEACHING_KINDS: Object.values(ComponentKind).filter(isTeaching),
  isGradedKind: (kind: unknown) => !isTeaching(kind),
};
