import * as z from "zod/mini";
import { get, list, maybe } from "./endpoint.ts";

const named = maybe(z.nullable(z.looseObject({ name: z.string() })), null);

/** What a student's school shares with them. Read from nothing, it is the feed of a student without a school. */
export const schoolFeed = z.looseObject({
  /** The student belongs to a school that uses Vazuzevu. */
  member: maybe(z.boolean(), false),
  school: named,
  class: named,
  announcements: list(z.unknown()),
  assignments: list(z.unknown()),
  materials: list(z.unknown()),
  exams: list(z.unknown()),
  syncedAt: maybe(z.nullable(z.string()), null),
});

export type SchoolFeed = z.output<typeof schoolFeed>;

export const schoolLife = {
  feed: get("/school-life/feed", { quiet: true, answer: schoolFeed }),
};
