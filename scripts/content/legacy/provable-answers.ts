import type * as z from "zod";
import { ComponentKind } from "../../../renderer/src/lib/lessons/item-kinds.ts";
import type { practicalsSchema } from "./built-in-schemas.ts";
import type { BuiltInLesson } from "./lesson-schema.ts";

/** The numbers in an item's right answer, each of which a sum must prove. */
export interface ProvableAnswer {
  id: string;
  numbers: number[];
  /** The sums are optional, because numbers in options needn't be calculated. */
  isFree?: true;
}

export const provableIn = ({ items }: BuiltInLesson) =>
  items.flatMap(({ id, content }): ProvableAnswer[] => {
    if (content.kind === ComponentKind.Numeric) return [{ id, numbers: [content.accepted.value] }];
    if (content.kind === ComponentKind.MCQ)
      return [{ id, numbers: numbersIn(rightOf(content.options)), isFree: true }];
    if (content.kind !== ComponentKind.Chain) return [];
    const asked = content.steps.filter(({ revealed }) => !revealed);
    return [{ id, numbers: asked.flatMap(({ expected }) => numbersIn(expected)) }];
  });

export const provableInPractical = ({ id, steps }: z.infer<typeof practicalsSchema>[number]) =>
  steps.flatMap(({ id: step, mcq }): ProvableAnswer[] =>
    mcq ? [{ id: `${id} ${step}`, numbers: numbersIn(rightOf(mcq.options)) }] : [],
  );

const rightOf = (options: { text: string; correct: boolean }[]) =>
  options.find(({ correct }) => correct)?.text ?? "";

const numbersIn = (text: string) =>
  (text.replace(/(\d),(?=\d{3})/g, "$1").match(/\d+(\.\d+)?/g) ?? []).map(Number);
