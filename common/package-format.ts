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

/** The lists of a payload that the question bank stores, in the order in which an install goes through them. */
export const CONTENT_LISTS = [
  "questions",
  "flashcards",
  "syllabus",
  "library",
  "questionGroups",
] as const satisfies (keyof PackagePayload)[];

export type ContentList = (typeof CONTENT_LISTS)[number];

export const isContentList = (name: string): name is ContentList =>
  (CONTENT_LISTS as readonly string[]).includes(name);
