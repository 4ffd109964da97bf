import * as z from "zod";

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
  of(1, { headline: text, bigPicture: text, examWeightNote: text.optional() }),
  of(2, {
    term: text,
    definition: text,
    highlights: z.array(z.strictObject({ word: text, hint: text })),
  }).refine(
    ({ definition, highlights }) => standInOrder(definition, highlights),
    "a word can't be tapped in the definition",
  ),
  of(3, { sentence: text.regex(/^(?!.*__BLANK__.*__BLANK__).*__BLANK__/, "needs one __BLANK__"), options }),
  of(4, {
    prompt: text.optional(),
    pairs: z.array(z.strictObject({ id, left: text, right: text })).min(2),
  }),
  of(5, { stem: text, options }),
  of(6, { prompt: text, imageUrl: z.string(), revealLabel: text }),
  of(7, {
    problem: text,
    steps: z
      .array(
        z.strictObject({ prompt: text, expected: text, explanation: text.optional(), revealed: z.boolean() }),
      )
      .refine((steps) => steps.some(({ revealed }) => !revealed), "leaves nothing to solve"),
  }),
  of(8, { prompt: text, items: oddItems }),
  of(9, { statement: text, isFact: z.boolean(), explanation: text, misconceptionId }),
  of(10, { prompt: text.optional(), correctOrder: z.array(text).min(3) }),
  of(11, {
    stem: text,
    unit: text.optional(),
    keypad: text.optional(),
    accepted: z.strictObject({ value: z.number().nonnegative(), tolerance: z.number() }),
  }),
]);

/** Kinds of activities that are only read or looked at, so they get no marks. */
const UNGRADED = [1, 2, 6];

export const lessonSchema = z.strictObject({
  id,
  subject: text,
  level: z.enum(["SS1", "SS2", "SS3"]).optional(),
  title: text,
  items: z.array(
    z
      .strictObject({ id, skillIds: z.array(z.string()).min(1), difficulty: z.number().optional(), content })
      .refine(
        ({ difficulty, content }) => UNGRADED.includes(content.kind) === (difficulty === undefined),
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
