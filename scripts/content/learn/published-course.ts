import { createHash } from "node:crypto";
import type { VersionedDoc } from "#common/learn/documents.ts";
import type { PublishedCourse } from "../published.ts";
import type { WrittenCourse } from "./document-schemas.ts";

/** A subject's documents as the server sends them. */
export function publishedCourse({ slug, units, lessons, readings, cards }: WrittenCourse): PublishedCourse {
  const published = {
    lessons: lessons.map((lesson) => versioned({ ...lesson, subject: slug })),
    readings: readings.map((reading) => versioned(reading)),
    cards: cards.map((card) => versioned({ ...card, subject: slug })),
  };
  return {
    ...published,
    manifest: {
      subject: slug,
      units,
      lessons: published.lessons.map(({ hash, doc }) => {
        const { id, title, summary, minutes, unit: unitId, skills } = doc;
        return { id, title, summary, minutes, unitId, hash, skills: skills.map(({ id }) => ({ id })) };
      }),
      readings: published.readings.map(({ hash, doc }) => {
        const { id, kind, title, summary, minutes, unit: unitId } = doc;
        return { id, kind, title, unitId, minutes, summary, hash };
      }),
    },
  };
}

/** Adds a version and a hash of the content, so that computers only download changed documents. */
function versioned<Doc>(written: Doc): VersionedDoc<Doc & { version: number }> {
  const hash = createHash("sha256").update(JSON.stringify(written)).digest("hex").slice(0, 16);
  const version = Number.parseInt(hash.slice(0, 8), 16);
  return { version, hash, doc: { ...written, version } };
}
