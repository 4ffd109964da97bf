import { messageOf } from "#common/failure.ts";
import type { QuestionBank } from "../connection.ts";
import { subjectContentSource } from "../schema.ts";

/**
 * Notes where a subject's rows came from, so that no shipped bundle ever replaces newer content. Without
 * a version, the one that stands there stays. It ends an install and never fails it.
 */
export function markSubjectSource(
  bank: QuestionBank,
  subject: string,
  source: "bundle" | "server",
  version?: string | null,
) {
  const row = { source, version, updatedAt: new Date().toISOString() };
  try {
    bank
      .insert(subjectContentSource)
      .values({ subject, ...row })
      .onConflictDoUpdate({ target: subjectContentSource.subject, set: row })
      .run();
  } catch (failure) {
    console.warn("[DB] recordSubjectSource failed for", subject, messageOf(failure));
  }
}

export const listSubjectSources = (bank: QuestionBank) =>
  bank
    .select({
      subject: subjectContentSource.subject,
      source: subjectContentSource.source,
      version: subjectContentSource.version,
    })
    .from(subjectContentSource)
    .all();
