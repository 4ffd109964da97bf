import * as z from "zod/mini";
import { get, list, maybe, opaqueId, separatedByCommas } from "./endpoint.ts";

const types = separatedByCommas();
/** Whoever took something else for an empty list would never ask for these entries again. */
const entries = z._default(z.array(z.unknown()), []);

/** What reaches a computer by itself: lessons, notes, cards, syllabus and the rest. */
export const contentSync = {
  page: get("/content/sync", {
    quiet: true,
    query: z.object({ types, since: z.iso.datetime() }),
    answer: z.object({
      items: entries,
      deletions: entries,
      relationships: list(z.unknown()),
      /** Where the next page begins. */
      cursor: z.string(),
      hasMore: maybe(z.boolean()),
    }),
  }),
  /** Which items of each type exist, by the ids that a computer keeps them under. */
  manifest: get("/content/manifest", {
    quiet: true,
    query: z.object({ types }),
    answer: z.object({
      success: z.boolean(),
      types: z.record(
        z.string(),
        z.object({
          // Whoever left out a damaged one would delete what it stands for.
          ids: z.array(opaqueId),
          /** Of what only packages bring. */
          withheldIds: z._default(z.array(opaqueId), []),
          truncated: maybe(z.boolean(), false),
        }),
      ),
      hash: z.string(),
    }),
  }),
  explainers: get("/content/explainers", {
    quiet: true,
    query: z.object({ subject: z.optional(z.string()) }),
    answer: z.object({ explainers: list(z.unknown()) }),
  }),
};
