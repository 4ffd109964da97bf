import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { ContentRow, PackagePayload } from "#common/records.ts";

/** Something that reaches a computer by itself, outside the packages. */
export interface SyncItem {
  type: string;
  id: string;
  /** The id that a computer keeps it under. */
  localId: string;
  subjectSlug: string;
  payload: ContentRow;
}

interface PublishedSubject {
  payload: Required<PackagePayload>;
  synced: SyncItem[];
  /** The same as long as nothing in the subject was changed. */
  digest: string;
}

export interface PublishedContent {
  slugs: string[];
  subject(slug: string): PublishedSubject | undefined;
  image(name: string): Uint8Array<ArrayBuffer> | undefined;
}

/** What the build has made from the written content. */
export function publishedContent(folder = "dist/content"): PublishedContent {
  const subjects = new Map<string, PublishedSubject>();
  const slugs = (existsSync(folder) ? readdirSync(folder) : [])
    .filter((file) => /^[a-z].*\.json$/.test(file))
    .map((file) => file.replace(".json", ""));

  function read(slug: string): PublishedSubject {
    const written = JSON.parse(readFileSync(join(folder, `${slug}.json`), "utf8"));
    const { questions, questionGroups, flashcards, syllabus, library, _synced: synced } = written;
    const payload = { questions, questionGroups, flashcards, syllabus, library };
    const digest = createHash("sha256").update(JSON.stringify(payload)).digest("hex");
    return { payload, synced, digest };
  }

  return {
    slugs,
    subject(slug) {
      if (!subjects.has(slug) && slugs.includes(slug)) subjects.set(slug, read(slug));
      return subjects.get(slug);
    },
    image(name) {
      const file = join(folder, "assets/blobs", name);
      return existsSync(file) ? new Uint8Array(readFileSync(file)) : undefined;
    },
  };
}
