import type { PackagePayload } from "./records.ts";

/*
 * A subject's content travels as one JSON file of sealed blobs (AES-256-GCM). Three versions are in
 * circulation; a computer may still hold an older one.
 */

export interface SealedBlob {
  iv: string;
  data: string;
  authTag: string;
}

/** Hexadecimal data over plain JSON. */
export type FirstEnvelope = SealedBlob;
/** Base64 data over compressed JSON. */
export type SecondEnvelope = SealedBlob & { v: 2 };
/** As the second, in chunks of whole rows that open one by one. */
export interface ThirdEnvelope {
  v: 3;
  keys: string[];
  chunks: SealedBlob[];
}

/** The lists that the question bank stores. Passages come first: no question is shown without its own. */
export const CONTENT_LISTS = [
  "questionGroups",
  "questions",
  "flashcards",
  "syllabus",
  "library",
] as const satisfies (keyof PackagePayload)[];

export type ContentList = (typeof CONTENT_LISTS)[number];

export const isContentList = (name: string): name is ContentList =>
  (CONTENT_LISTS as readonly string[]).includes(name);
