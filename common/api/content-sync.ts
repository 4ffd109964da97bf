import * as z from "zod/mini";
import { get, list, maybe, opaqueId, separatedByCommas } from "./endpoint.ts";

const types = separatedByCommas();
/** Not `list()`: reading an invalid value as an empty list would skip these entries for good. */
const entries = z._default(z.array(z.unknown()), []);

/** Content that is synced in the background: lessons, notes, cards, syllabus and more. */
export const contentSync = {
  page: get("/content/sync", {
    quiet: true,
    query: z.object({ types, since: z.iso.datetime() }),
    response: z.object({
      items: entries,
      deletions: entries,
      relationships: list(z.unknown()),
      /** Cursor of the next page. */
      cursor: z.string(),
      hasMore: maybe(z.boolean()),
    }),
  }),
  /** The ids of all existing items by type. */
  manifest: get("/content/manifest", {
    quiet: true,
    query: z.object({ types }),
    response: z.object({
      success: z.boolean(),
      types: z.record(
        z.string(),
        z.object({
          // Not `list()`: dropping a damaged id would delete the item it names.
          ids: z.array(opaqueId),
          /** Items that only packages contain. */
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
    response: z.object({ explainers: list(z.unknown()) }),
  }),
};
