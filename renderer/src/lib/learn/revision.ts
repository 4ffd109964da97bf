import type { LessonDoc } from "#common/learn/documents.ts";

const LISTS = { points: "keyPoints", formulas: "formulas", terms: "terms" } as const;

export type RevisionView = keyof typeof LISTS;

const LABELS: Record<RevisionView, string> = { points: "Key points", formulas: "Formulas", terms: "Terms" };

/** Sorts lessons by subject, then by title. */
export const inRevisionOrder = (lessons: LessonDoc[]) =>
  lessons.toSorted(
    (one, other) => one.subject.localeCompare(other.subject) || one.title.localeCompare(other.title),
  );

/** Returns the lessons that have content for this view. */
export const lessonsWith = (view: RevisionView, lessons: LessonDoc[]) =>
  lessons.filter((lesson) => lesson[LISTS[view]]?.length);

/** Returns the views that have content. Key points are always offered. */
export const revisionViews = (lessons: LessonDoc[]) =>
  (["points", "formulas", "terms"] as const)
    .filter((view) => view === "points" || lessonsWith(view, lessons).length > 0)
    .map((id) => ({ id, label: LABELS[id] }));
