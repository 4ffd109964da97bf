import * as z from "zod";
import { exam, id, marked, plain } from "./schemas.ts";

/* Schemas of lessons, practicals and explainers. */

const options = z.array(plain).min(2).max(5);
const answer = z.enum(["A", "B", "C", "D", "E"]);
/** A Python expression that proves the answer. See `sums.ts`. */
const check = z.string().optional();

const activity = z.discriminatedUnion("kind", [
  of("overview", { headline: plain, bigPicture: plain, examWeightNote: plain.optional() }),
  of("definition", {
    term: plain,
    definition: plain,
    highlights: z.array(z.strictObject({ word: plain, hint: plain })).optional(),
  }),
  of("blank", { sentence: plain.includes("__BLANK__"), options, answer }),
  of("pairs", { prompt: plain, pairs: z.array(z.strictObject({ id, left: plain, right: plain })).min(2) }),
  of("choice", { stem: plain, options, answer, explanation: plain, check }),
  of("steps", {
    problem: plain,
    steps: z
      .array(
        z.strictObject({
          prompt: plain,
          expected: plain,
          accept: z.array(plain).optional(),
          explanation: plain.optional(),
          revealed: z.stringbool().optional(),
        }),
      )
      .min(1),
  }),
  of("odd", { prompt: plain, options, answer }),
  of("myth", { statement: plain, isFact: z.stringbool(), explanation: plain }),
  of("order", { prompt: plain, correctOrder: z.array(plain).min(3) }),
  of("number", {
    stem: plain,
    unit: plain.optional(),
    accepted: z.strictObject({ value: z.coerce.number(), tolerance: z.coerce.number().default(0) }),
    check: z.string(),
  }),
]);

const lesson = z.strictObject({
  id,
  title: plain,
  topic: id,
  level: z.enum(["SS1", "SS2", "SS3"]),
  activities: z.array(activity).min(1),
});

export const unitsSchema = z.array(
  z.strictObject({ unit: plain, id, about: plain, icon: plain, lessons: z.array(lesson).min(1) }),
);

export const practicalsSchema = z.array(
  z.strictObject({
    id,
    title: plain,
    topic: id,
    exams: z.array(exam).min(1),
    minutes: z.coerce.number().int().positive(),
    objective: marked(),
    steps: z.array(z.strictObject({ do: plain, how: plain })).min(2),
  }),
);

const boardItem = z
  .strictObject({
    text: plain.optional(),
    bullet: plain.optional(),
    callout: plain.optional(),
    equation: plain.optional(),
    large: z.stringbool().default(false),
  })
  .refine(
    ({ large: _, ...shown }) => Object.keys(shown).length === 1,
    "one thing for each line of the board",
  );

export const explainersSchema = z.array(
  z.strictObject({
    id,
    title: plain,
    topic: id,
    lesson: id,
    beats: z
      .array(
        z.strictObject({
          say: plain,
          pose: z.enum(["wave", "happy", "thinking", "point", "read", "celebrate"]).default("happy"),
          /** The board is wiped before this beat. */
          wipe: z.stringbool().default(false),
          /** The explainer waits until the student continues. */
          wait: z.stringbool().default(false),
          board: z.array(boardItem).default([]),
        }),
      )
      .min(2),
  }),
);

export type Unit = z.infer<typeof unitsSchema>[number];
export type Lesson = z.infer<typeof lesson>;
export type Activity = z.infer<typeof activity>;
export type Practical = z.infer<typeof practicalsSchema>[number];
export type Explainer = z.infer<typeof explainersSchema>[number];

function of<Kind extends string, Fields extends z.ZodRawShape>(kind: Kind, fields: Fields) {
  return z.strictObject({ id, kind: z.literal(kind), ...fields });
}
