import { ComponentKind, isTeaching } from "~/lib/lessons/item-kinds.ts";
import { publish } from "../publish.ts";

export type KindName = keyof typeof ComponentKind;

export const LearnTypes = {
  ComponentKind,
  /** Kinds that only teach, so that their results don't count towards mastery. */
  TEACHING_KINDS: Object.values(ComponentKind).filter(isTeaching),
  isGradedKind: (kind: unknown) => !isTeaching(kind),
};
publish({ LearnTypes });
