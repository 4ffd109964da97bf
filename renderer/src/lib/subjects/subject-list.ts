import { grouped } from "#common/dates-and-numbers.ts";
import type { SubjectContentCounts } from "#common/records.ts";
import { counted } from "../words/counted.ts";
import type { CatalogSubject } from "./catalog.ts";
import { subjectSlugOf } from "./subject-names.ts";
import { isSubjectStale } from "./updates.ts";
import type { ContentVersionRecord, ContentVersions } from "./versions.ts";

/** A subject with what is known of it: by this computer, by the server, or by both. */
export interface ListedSubject {
  name: string;
  slug: string;
  /** One of the student's own. */
  isChosen: boolean;
  record?: Partial<ContentVersionRecord>;
  catalog?: CatalogSubject;
  /** What the question bank holds; unknown while it cannot be read. */
  counts?: SubjectContentCounts;
}

/**
 * The subjects that are on this computer, and those that can be added. A subject that the student has chosen
 * may be missing, when its download failed or was on another computer: those can be added first.
 */
export function listSubjects(
  chosen: string[],
  offered: CatalogSubject[],
  versions: ContentVersions,
  counts: Record<string, SubjectContentCounts | undefined>,
) {
  const subjects = chosen.map((name): ListedSubject => {
    const slug = subjectSlugOf(name, offered);
    const catalog = offered.find((subject) => subject.slug === slug);
    return { name, slug, isChosen: true, record: versions[slug], catalog, counts: counts[name] };
  });
  const others = offered
    .filter(({ slug }) => !subjects.some((subject) => subject.slug === slug))
    .map((catalog): ListedSubject => ({ name: catalog.name, slug: catalog.slug, isChosen: false, catalog }));
  const installed = subjects.filter((subject) => !isMissing(subject));
  return { installed, addable: [...subjects.filter(isMissing), ...others] };
}

const isMissing = ({ counts, catalog }: ListedSubject) =>
  counts !== undefined && catalog !== undefined && Object.values(counts).every((count) => count === 0);

export function isFound({ name, slug, catalog }: ListedSubject, search: string) {
  const wanted = search.trim().toLowerCase();
  return [name, slug, catalog?.stream].some((text) => text?.toLowerCase().includes(wanted));
}

export const hasUpdate = ({ record, catalog }: ListedSubject) => isSubjectStale(record, catalog);

export const questionsOf = ({ counts, record }: ListedSubject) =>
  counts?.questions ?? record?.questionCount ?? 0;

export const flashcardsOf = ({ counts, record }: ListedSubject) =>
  counts?.flashcards ?? record?.flashcardCount ?? 0;

/** What an update would take away, because the server's copy has none of it. */
export function updateLosses({ counts, catalog }: ListedSubject) {
  return (["questions", "flashcards"] as const).flatMap((kind) => {
    const held = counts?.[kind] ?? 0;
    return held > 0 && catalog?.counts?.[kind] === 0 ? [`${grouped(held)} ${kind}`] : [];
  });
}

export function installedSummary(installed: ListedSubject[]) {
  const sum = (countOf: (subject: ListedSubject) => number) =>
    grouped(installed.reduce((total, subject) => total + countOf(subject), 0));
  return `${counted(installed.length, "subject")} installed · ${sum(questionsOf)} questions · ${sum(flashcardsOf)} flashcards`;
}
