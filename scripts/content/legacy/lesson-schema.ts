import * as z from "zod";
import { ComponentKind, isTeaching } from "../../../renderer/src/lib/lessons/item-kinds.ts";

/* Schemas of the legacy pages' lessons. These pages show all texts without interpreting markup. */

export const text = z
  .string()
  .min(1)
  .refine((value) => value === value.trim(), "has spaces round it")
  .refine(
    (value) => !/\\|\$|\*|<\/?[a-z]|&[a-z]+;| {2}| - |"|#/i.test(value),
    "holds markup, double spaces or typewriter signs",
  );

export const id = z
  .string()
  .regex(/^[a-z0-9]+(-[a-z0-9]+)*$/, "must be lower-case letters, digits and hyphens");

const misconceptionId = id.optional();
const answer = { id, text, misconceptionId };

export const options = answers(z.strictObject({ ...answer, correct: z.boolean() }), ({ correct }) => correct);
const oddItems = answers(z.strictObject({ ...answer, isOdd: z.boolean() }), ({ isOdd }) => isOdd);

const content = z.discriminatedUnion("kind", [
  of(ComponentKind.Overview, { headline: text, bigPicture: text, examWeightNote: text.optional() }),
  of(ComponentKind.Definition, {
    term: text,
    definition: text,
    highlights: z.array(z.strictObject({ word: text, hint: text })),
  }).refine(
    ({ definition, highlights }) => standInOrder(definition, highlights),
    "a word can't be tapped in the definition",
  ),
  of(ComponentKind.FillBlank, {
    sentence: text.regex(/^(?!.*__BLANK__.*__BLANK__).*__BLANK__/, "needs one __BLANK__"),
    options,
  }),
  of(ComponentKind.Matrix, {
    prompt: text.optional(),
    pairs: z.array(z.strictObject({ id, left: text, right: text })).min(2),
  }),
  of(ComponentKind.MCQ, { stem: text, options }),
  of(ComponentKind.BlurReveal, { prompt: text, imageUrl: z.string(), revealLabel: text }),
  of(ComponentKind.Chain, {
    problem: text,
    steps: z
      .array(
        z.strictObject({ prompt: text, expected: text, explanation: text.optional(), revealed: z.boolean() }),
      )
      .refine((steps) => steps.some(({ revealed }) => !revealed), "leaves nothing to solve"),
  }),
  of(ComponentKind.OddOneOut, { prompt: text, items: oddItems }),
  of(ComponentKind.FactMyth, { statement: text, isFact: z.boolean(), explanation: text, misconceptionId }),
  of(ComponentKind.Sequence, { prompt: text.optional(), correctOrder: z.array(text).min(3) }),
  of(ComponentKind.Numeric, {
    stem: text,
    unit: text.optional(),
    keypad: text.optional(),
    accepted: z.strictObject({ value: z.number().nonnegative(), tolerance: z.number() }),
  }),
]);

export const lessonSchema = z.strictObject({
  id,
  subject: text,
  level: z.enum(["SS1", "SS2", "SS3"]).optional(),
  title: text,
  items: z.array(
    z
      .strictObject({ id, skillIds: z.array(z.string()).min(1), difficulty: z.number().optional(), content })
      .refine(
        ({ difficulty, content }) => isTeaching(content.kind) === (difficulty === undefined),
        "graded items, and no others, have a difficulty",
      ),
  ),
});

export type BuiltInLesson = z.infer<typeof lessonSchema>;

function of<Kind extends number, Fields extends z.ZodRawShape>(kind: Kind, fields: Fields) {
  return z.strictObject({ kind: z.literal(kind), ...fields });
}

function answers<Answer extends { text: string }>(
  schema: z.ZodType<Answer>,
  isRight: (answer: Answer) => boolean,
) {
  return z
    .array(schema)
    .refine((list) => list.filter(isRight).length === 1, "one, and no other, must be right")
    .refine((list) => new Set(list.map(({ text }) => text)).size === list.length, "two texts are equal");
}

/** Checks the order of the highlighted words: the page searches for each one after the previous one. */
function standInOrder(definition: string, highlights: { word: string }[]) {
  let from = 0;
  return highlights.every(({ word }) => {
    const at = definition.indexOf(word, from);
    from = at + word.length;
    return at >= 0;
  });
}
