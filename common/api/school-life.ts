import * as z from "zod/mini";
import { get, list, maybe, opaqueId, post } from "./endpoint.ts";

const id = maybe(opaqueId);
const text = maybe(z.string());
const amount = maybe(z.number());
const named = maybe(z.nullable(z.looseObject({ name: z.string() })), null);

const announcement = z.looseObject({ id, title: text, body: text, published_at: text });

const assignment = z.looseObject({
  id,
  title: text,
  subject: text,
  description: text,
  due_at: text,
  points: amount,
  /** Also set for work that was returned for another try, then without `submitted_at`. */
  submission: maybe(
    z.looseObject({
      /** "submitted" and "graded" count as handed in; anything else is to be done again. */
      status: text,
      submitted_at: text,
      score: amount,
      feedback: text,
    }),
  ),
});

const material = z.looseObject({
  id,
  title: text,
  subject: text,
  description: text,
  /** "note" has a `body`, anything else a `url`. */
  kind: text,
  body: text,
  url: text,
});

const exam = z.looseObject({
  id,
  title: text,
  duration_mins: amount,
  exam_body: text,
  /** The subjects, optionally with their number of questions. */
  subjects: list(z.union([z.string(), z.looseObject({ name: z.string(), count: amount })])),
  instructions: text,
  opens_at: text,
  closes_at: text,
  attempt: maybe(z.looseObject({ status: text, submitted_at: text, score: amount, total: amount })),
});

/** The school's feed. All fields have defaults; without data it is the feed of a student without a school. */
export const schoolFeed = z.looseObject({
  /** The student belongs to a school that uses Vazuzevu. */
  member: maybe(z.boolean(), false),
  school: named,
  class: named,
  announcements: list(announcement),
  assignments: list(assignment),
  materials: list(material),
  exams: list(exam),
  syncedAt: maybe(z.nullable(z.string()), null),
});

export type SchoolFeed = z.output<typeof schoolFeed>;
export type SchoolAssignment = z.output<typeof assignment>;
export type SchoolExam = z.output<typeof exam>;

export const schoolLife = {
  feed: get("/school-life/feed", { quiet: true, response: schoolFeed }),
  handIn: post("/school-life/assignments/:id/submit", {
    quiet: true,
    body: z.object({ responseText: z.string().check(z.minLength(1)) }),
    /** `late` is work that came after its deadline; it counts as handed in. */
    response: z.object({ late: maybe(z.boolean(), false) }),
  }),
};
