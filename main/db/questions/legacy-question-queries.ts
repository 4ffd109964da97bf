import type { QuestionBank } from "../connection.ts";
import { installBundle } from "../content/install-bundle.ts";
import { countInstalledQuestions, listInstalledSubjects } from "../content/installed-subjects.ts";
import { getAvailableYears, getPracticeQuestions } from "./practice-questions.ts";
import { getNovelQuestions, getPrescribedNovels } from "./prescribed-novels.ts";
import { asLegacyRows } from "./question-rows.ts";
import { searchQuestions } from "./question-search.ts";
import { getTheoryCount, getTheoryQuestions } from "./theory-questions.ts";

type Limit = string | number | null;

/** The question queries of the legacy pages, with the names and row formats that those use. */
export const legacyQuestionQueries = {
  getPracticeQuestions: asLegacyRows(getPracticeQuestions),
  getAvailableYears,
  // The pages also send a topic, which the search has always ignored.
  searchQuestions: (
    bank: QuestionBank,
    subject: string,
    keyword?: string | null,
    _topic?: unknown,
    limit?: Limit,
  ) => asLegacyRows(searchQuestions)(bank, subject, keyword, limit),
  getTheoryQuestions: asLegacyRows(getTheoryQuestions),
  getTheoryCount,
  getPrescribedNovels,
  getNovelQuestions: asLegacyRows(getNovelQuestions),
  getInstalledSubjectSlugs: listInstalledSubjects,
  verifyData: (bank: QuestionBank) => {
    try {
      return countInstalledQuestions(bank);
    } catch {
      return 0;
    }
  },
  installBundle,
};
