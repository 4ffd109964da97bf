import { eq } from "drizzle-orm";
import { messageOf } from "#common/failure.ts";
import type { QuestionBank } from "../connection.ts";
import { subjectContentSource } from "../schema.ts";

/**
 * Records where a subject's rows came from, so that a shipped bundle never replaces newer content. Without a version,
 * the stored one stays. Never throws, as the install before it has succeeded.
 */
export function recordSubjectSource(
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

/** Records that the content sync has changed these subjects. Never throws, as the sync itself has succeeded. */
export function markSynced(bank: QuestionBank, subjects: string[]) {
  try {
    for (const subject of new Set(subjects)) {
      bank
        .insert(subjectContentSource)
        .values({ subject, source: "bundle", isSynced: 1 })
        .onConflictDoUpdate({ target: subjectContentSource.subject, set: { isSynced: 1 } })
        .run();
    }
  } catch (failure) {
    console.warn("[DB] markSynced failed:", messageOf(failure));
  }
}

export const isSynced = (bank: QuestionBank, subject: string) =>
  bank
    .select({ isSynced: subjectContentSource.isSynced })
    .from(subjectContentSource)
    .where(eq(subjectContentSource.subject, subject))
    .get()?.isSynced === 1;

export const listSubjectSources = (bank: QuestionBank) =>
  bank
    .select({
      subject: subjectContentSource.subject,
      source: subjectContentSource.source,
      version: subjectContentSource.version,
    })
    .from(subjectContentSource)
    .all();
