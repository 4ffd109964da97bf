import * as z from "zod/mini";
import { get, list, maybe, post, separatedByCommas } from "./endpoint.ts";

/** The subjects that the server has, their packages and their images. */
export const subjects = {
  catalog: get("/content/subjects-meta", {
    quiet: true,
    answer: z.object({ subjects: list(z.unknown()) }),
  }),
  /** Versions stand in the order of the subjects. */
  updates: get("/content/check-updates", {
    quiet: true,
    query: z.object({ subjects: separatedByCommas(), versions: separatedByCommas() }),
    answer: z.object({
      updates: list(z.object({ subject: z.string(), version: z.string(), hasUpdate: z.boolean() })),
    }),
  }),
  /** Where a subject's package is, and the key that opens it. */
  packageLink: post("/content/download-url", {
    body: z.object({ subjectSlug: z.string(), lean: z._default(z.boolean(), false) }),
    answer: z.object({
      signedUrl: maybe(z.string()),
      packageKey: maybe(z.string()),
      checksum: maybe(z.string()),
      version: maybe(z.nullable(z.union([z.string(), z.number()]))),
      fileSize: maybe(z.number()),
    }),
  }),
  /** Named by its content, so that it never changes. */
  image: get("/content/image/:name", { answer: "blob" }),
};
