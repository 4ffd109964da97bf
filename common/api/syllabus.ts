import * as z from "zod/mini";
import { get, inData, list, maybe } from "./endpoint.ts";

export type SyllabusManifestEntry = z.output<typeof entry>;
export type SyllabusDocument = z.output<typeof document>;
export type SyllabusNode = z.output<typeof node>;

const entry = z.object({
  id: z.string(),
  /** The exam body: "jamb", "waec" or "neco"; "nerdc" for the syllabus of a class. */
  authority: z.string(),
  /** A slug. */
  subject: z.string(),
  classLevel: maybe(z.string()),
  version: z.number(),
  /** Changes with every release. */
  sha256: z.string(),
});

const text = maybe(z.string(), "");

/** One line of the outline. */
const node = z.object({
  id: z.string(),
  /** Id of the parent line; missing at the top level. */
  parent: maybe(z.string()),
  depth: maybe(z.number(), 0),
  /** "section" is a heading over topics; all others are topics and their parts. */
  kind: text,
  /** "1." or "(a)". */
  marker: text,
  title: text,
  page: z.optional(z.unknown()),
});

const document = z.object({
  id: z.string(),
  kind: maybe(z.string()),
  subject: z.string(),
  classLevel: maybe(z.string()),
  authority: z.looseObject({ name: text }),
  release: z.looseObject({ sha256: z.string() }),
  source: maybe(z.object({ publisher: text, attribution: text }), { publisher: "", attribution: "" }),
  outline: list(node),
});

/** Official syllabuses as outlines. */
export const syllabus = {
  manifest: get("/syllabus/manifest", {
    quiet: true,
    response: inData(z.object({ documents: list(entry) })),
  }),
  document: get("/syllabus/:authority/:subject", { quiet: true, response: inData(document) }),
  classDocument: get("/syllabus/:authority/:classLevel/:subject", {
    quiet: true,
    response: inData(document),
  }),
};
