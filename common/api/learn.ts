import * as z from "zod/mini";
import type {
  LessonDoc,
  ReadingDoc,
  StreamCardDoc,
  StreamManifest,
  SubjectIndex,
  SubjectManifest,
} from "../learn/documents.ts";
import { get, inData, list, post } from "./endpoint.ts";

export const CARDS_AT_ONCE = 40;

/*
 * Content of the learn area. Computers delete documents that a manifest no longer lists, so a missing or damaged list
 * must make the call fail; reading it as empty would delete everything.
 */

/** Validates only the fields that all screens need, and keeps all others. */
const whole = <Document>(reliedOn: z.ZodMiniType) => reliedOn as z.ZodMiniType<Document, Document>;

const subjectIndex = z.looseObject({
  subjects: z.array(
    z.looseObject({
      subject: z.string(),
      lessons: z.number(),
      notes: z.optional(z.number()),
      practicals: z.optional(z.number()),
      cards: z.number(),
    }),
  ),
});

const listed = {
  id: z.string(),
  title: z.string(),
  summary: z.string(),
  minutes: z.number(),
  unitId: z.string(),
  hash: z.string(),
};

const subjectManifest = z.looseObject({
  subject: z.string(),
  units: z.array(z.looseObject({ id: z.string(), title: z.string(), summary: z.string() })),
  lessons: z.array(z.looseObject({ ...listed, skills: z.array(z.looseObject({ id: z.string() })) })),
  readings: z.optional(z.array(z.looseObject({ ...listed, kind: z.enum(["note", "practical"]) }))),
});

const blocks = z.array(z.looseObject({ b: z.string() }));
const anyDoc = {
  id: z.string(),
  questions: z.array(
    z.looseObject({ id: z.string(), mode: z.string(), stem: z.string(), skill: z.string() }),
  ),
};
const step = z.looseObject({ id: z.string(), kind: z.string(), title: z.string(), blocks });

const lesson = z.looseObject({
  ...anyDoc,
  title: z.string(),
  steps: z.array(step),
  skills: z.array(z.looseObject({ id: z.string(), title: z.string() })),
  cards: z.array(z.looseObject({ id: z.string(), skill: z.string(), front: z.string(), back: z.string() })),
  keyPoints: z.array(z.string()),
});

const reading = z.looseObject({
  ...anyDoc,
  title: z.string(),
  sections: z.array(z.looseObject({ id: z.string(), title: z.string(), blocks })),
  keyPoints: z.array(z.string()),
  sources: z.array(z.string()),
});

const card = z.looseObject({
  ...anyDoc,
  concept: z.string(),
  skills: z.array(z.string()),
  hook: z.string(),
  blocks,
  explore: z.array(z.looseObject({ kind: z.string(), target: z.string(), label: z.string() })),
  save: z.looseObject({ front: z.string(), back: z.string() }),
});

const cardManifest = z.looseObject({
  cards: z.array(z.looseObject({ id: z.string(), hash: z.string() })),
});

const versioned = { version: z.number(), hash: z.string() };

export const learn = {
  subjects: get("/learn/subjects", { quiet: true, response: inData(whole<SubjectIndex>(subjectIndex)) }),
  manifest: get("/learn/subjects/:subject/manifest", {
    quiet: true,
    response: inData(whole<SubjectManifest>(subjectManifest)),
  }),
  lesson: get("/learn/lessons/:id", {
    quiet: true,
    response: inData(z.object({ ...versioned, doc: whole<LessonDoc>(lesson) })),
  }),
  reading: get("/learn/readings/:id", {
    quiet: true,
    response: inData(z.object({ ...versioned, doc: whole<ReadingDoc>(reading) })),
  }),
  cardManifest: get("/learn/stream/:subject/manifest", {
    quiet: true,
    response: inData(whole<StreamManifest>(cardManifest)),
  }),
  cards: post("/learn/stream/cards", {
    quiet: true,
    body: z.object({ ids: z.array(z.string()).check(z.maxLength(CARDS_AT_ONCE)) }),
    response: inData(
      z.object({
        cards: list(z.object({ id: z.string(), ...versioned, doc: whole<StreamCardDoc>(card) })),
        refused: list(z.unknown()),
      }),
    ),
  }),
  /** Reports a problem with a text or a question. */
  report: post("/learn/reports", {
    quiet: true,
    body: z.object({
      itemType: z.enum(["lesson", "reading", "card"]),
      itemId: z.string(),
      itemVersion: z.number(),
      /** The lesson step's id, "reading" or "card". */
      where: z.string(),
      reason: z.enum(["wrong", "unclear", "typo"]),
      detail: z.string(),
    }),
  }),
};

export type ProblemReport = z.output<typeof learn.report.body>;
