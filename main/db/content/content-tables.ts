import type { ContentList } from "#common/package-format.ts";
import { flashcards, libraryContent, questionGroups, questions, syllabusContent } from "../schema.ts";

/** Where each list of a package or a shipped bundle is stored. */
export const contentTables = {
  questions,
  flashcards,
  syllabus: syllabusContent,
  library: libraryContent,
  questionGroups,
} satisfies Record<ContentList, unknown>;
