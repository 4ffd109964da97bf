import * as z from "zod/mini";
import { get, list, maybe, post, separatedByCommas } from "./endpoint.ts";

/** Subjects, their packages and images. */
export const subjects = {
  catalog: get("/content/subjects-meta", {
    quiet: true,
    response: z.object({ subjects: list(z.unknown()) }),
  }),
  /** The versions are in the same order as the subjects. */
  updates: get("/content/check-updates", {
    quiet: true,
    query: z.object({ subjects: separatedByCommas(), versions: separatedByCommas() }),
    response: z.object({
      updates: list(z.object({ subject: z.string(), version: z.string(), hasUpdate: z.boolean() })),
    }),
  }),
  /** Returns the download link of a subject's package and its key. */
  packageLink: post("/content/download-url", {
    quiet: true,
    body: z.object({ subjectSlug: z.string(), lean: z._default(z.boolean(), false) }),
    response: z.object({
      signedUrl: maybe(z.string()),
      packageKey: maybe(z.string()),
      checksum: maybe(z.string()),
      version: maybe(z.nullable(z.union([z.string(), z.number()]))),
      fileSize: maybe(z.number()),
    }),
  }),
  /** The name is a hash of the content, so an image never changes. */
  image: get("/content/image/:name", { response: "blob" }),
};
