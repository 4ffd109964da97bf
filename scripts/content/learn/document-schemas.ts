import * as z from "zod";
import type { ContentBlock } from "#common/learn/blocks.ts";
import type { LessonDoc, ReadingDoc, StreamCardDoc } from "#common/learn/documents.ts";
import type { LessonQuestion } from "#common/learn/questions.ts";
import { figure } from "./figure-schemas.ts";
import { md, plain, tex } from "./text-schemas.ts";

/*
 * Schemas of the files in content/learn: the application's documents without the fields that the server adds. Objects are
 * strict, so that misspelt fields are reported.
 */

/** Ids sort in teaching order, and progress points to them. */
export const id = z
  .string()
  .regex(/^[a-z0-9]+(-[a-z0-9]+)*$/, "must be lower-case letters, digits and hyphens");

const list = <Item extends z.ZodType>(item: Item, atLeast = 1) => z.array(item).min(atLeast);
const flag = z.boolean();

const blocks: z.ZodType<ContentBlock[]> = z.lazy(() => list(block));

const block: z.ZodType<ContentBlock> = z.discriminatedUnion("b", [
  of("text", { md }),
  of("math", { tex, alt: plain }),
  of("list", { items: list(md), ordered: flag.optional() }),
  of("table", { header: list(md), rows: list(list(md)), caption: plain.optional() }).refine(
    ({ header, rows }) => rows.every((row) => row.length === header.length),
    "a row has another number of cells than the header",
  ),
  of("callout", { tone: z.enum(["key", "tip", "warning", "exam"]), title: plain.optional(), md }),
  of("figure", { figure, alt: plain, caption: plain.optional() }),
  of("worked", { problem: md, steps: list(z.strictObject({ do: md, why: md })), answer: md }),
  of("reveal", { prompt: md, blocks }),
  of("question", { q: id }),
  of("definition", {
    term: md,
    md,
    example: md.optional(),
    notConfused: z.strictObject({ term: md, md }).optional(),
  }),
  of("rule", {
    title: md,
    tex: tex.optional(),
    alt: plain.optional(),
    md,
    when: md,
    whenNot: md.optional(),
  }).refine(({ tex, alt }) => !tex || alt, "a formula needs alt, the words it is read out with"),
  of("note", { md }),
  of("summary", { items: list(md) }),
]);

function of<Kind extends string, Fields extends z.ZodRawShape>(kind: Kind, fields: Fields) {
  return z.strictObject({ b: z.literal(kind), ...fields });
}

const anyQuestion = {
  id,
  stem: md,
  skill: id,
  group: id.optional(),
  teaches: id.optional(),
  difficulty: z.number().min(-3).max(3).optional(),
  hints: list(md).optional(),
  solution: blocks.optional(),
  figure: figure.optional(),
  figureAlt: plain.optional(),
};

/** The application has letters for six options only. */
const options = list(z.strictObject({ id, text: md, correct: flag, why: md }), 2).max(6);
const trap = <Value extends z.ZodType>(value: Value) => z.strictObject({ value, why: md });

const question: z.ZodType<LessonQuestion> = z
  .discriminatedUnion("mode", [
    z.strictObject({ ...anyQuestion, mode: z.enum(["choice", "multi"]), options }),
    z.strictObject({
      ...anyQuestion,
      mode: z.literal("number"),
      answer: z.number(),
      tolerance: z.number().positive().optional(),
      unit: plain.optional(),
      traps: z.array(trap(z.number())),
    }),
    z.strictObject({
      ...anyQuestion,
      mode: z.literal("text"),
      accept: list(md),
      traps: z.array(trap(md)).optional(),
    }),
    z.strictObject({ ...anyQuestion, mode: z.literal("order"), items: list(md, 3), why: md }),
    z.strictObject({
      ...anyQuestion,
      mode: z.literal("match"),
      pairs: list(z.strictObject({ left: md, right: md }), 3),
      why: md,
    }),
  ])
  .refine(({ figure, figureAlt }) => !figure || figureAlt, "the figure needs figureAlt")
  .refine(
    ({ mode, solution }) => solution || !["number", "text"].includes(mode),
    "no solution to read after a wrong answer",
  );

const step = z.strictObject({
  id,
  kind: z.enum(["why", "warmup", "explain", "predict", "example", "yourturn", "mistake", "check", "wrapup"]),
  title: plain,
  blocks: z.array(block),
  groups: list(id).optional(),
  alt: blocks.optional(),
  refresher: blocks.optional(),
  recall: z.strictObject({ prompt: md, model: list(md, 2) }).optional(),
});

const terms = list(z.strictObject({ term: plain, meaning: md })).optional();

/** Fields of a lesson or reading that its subject's manifest also contains. */
const listed = { unit: id, summary: plain, minutes: z.number().int() };

export const lessonSchema = z.strictObject({
  id,
  title: plain,
  ...listed,
  topic: id,
  steps: list(step, 4),
  questions: list(question),
  skills: list(z.strictObject({ id, title: plain, requires: z.array(id).optional() })),
  cards: list(z.strictObject({ id, skill: id, front: md, back: md })),
  keyPoints: list(md, 2),
  terms,
  formulas: list(z.strictObject({ label: plain, tex, alt: plain, when: md })).optional(),
}) satisfies z.ZodType<Omit<LessonDoc, "version" | "subject">>;

export const readingSchema = z.strictObject({
  id,
  kind: z.enum(["note", "practical"]),
  title: plain,
  ...listed,
  sections: list(z.strictObject({ id, title: plain, blocks }), 2),
  keyPoints: list(md, 2),
  terms,
  lesson: id.optional(),
  sources: list(plain),
  questions: z.array(question),
}) satisfies z.ZodType<Omit<ReadingDoc, "version">>;

const card = z.strictObject({
  id,
  archetype: z.enum([
    "visual",
    "experiment",
    "predict",
    "mistake",
    "model",
    "compare",
    "worked",
    "exam",
    "world",
    "synthesis",
    "definition",
    "recall",
  ]),
  level: z.literal([1, 2, 3]),
  unit: id.optional(),
  concept: plain,
  examinable: flag,
  skills: z.array(id),
  hook: plain,
  blocks,
  // Only the first one is ever shown.
  questions: z.array(question).max(1),
  reveal: blocks.optional(),
  explore: z.array(
    z.strictObject({
      kind: z.enum(["lesson", "practice", "prerequisite", "concept"]),
      target: z.string(),
      label: plain,
    }),
  ),
  save: z.strictObject({ front: md, back: md }),
}) satisfies z.ZodType<Omit<StreamCardDoc, "version" | "subject">>;

export const streamSchema = z.array(card);
export const unitsSchema = list(z.strictObject({ id, title: plain, summary: plain }));

/** The part of a subject's syllabus that lessons refer to. */
export const topicsSchema = z.object({ topics: z.array(z.object({ id })) });

export type WrittenLesson = z.infer<typeof lessonSchema>;
export type WrittenReading = z.infer<typeof readingSchema>;
export type WrittenCard = z.infer<typeof card>;
type WrittenUnit = z.infer<typeof unitsSchema>[number];

/** A subject's content in the learn area, in teaching order. */
export interface WrittenCourse {
  slug: string;
  /** Ids of the topics in the subject's syllabus. */
  topics: string[];
  units: WrittenUnit[];
  lessons: WrittenLesson[];
  readings: WrittenReading[];
  cards: WrittenCard[];
}
