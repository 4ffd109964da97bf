import type { Answerers, Mutations, Queries } from "../contract.ts";
import { getCollectionQuestions } from "./collections.ts";
import type { QuestionBank } from "./connection.ts";
import { countInstalledQuestions, listInstalledSubjects } from "./installed-subjects.ts";
import { getAvailablePapers, getPaperCatalogRows, getPaperQuestions } from "./papers.ts";
import { getAvailableYears, getPracticeQuestions, getPracticeYearCounts } from "./practice-questions.ts";
import { withGroups } from "./question-rows.ts";
import { searchQuestions } from "./question-search.ts";
import { getTheoryCount, getTheoryQuestions, getTheoryYears } from "./theory-questions.ts";
import { getQuestionsByTopicTag, getTopicQuestions, getTopicTags } from "./topic-questions.ts";

/** The function behind every channel that needs the question bank, under the channel's own name. */
export const answers: Partial<Answerers<Omit<Queries, "getLocalBundle"> & Mutations, [bank: QuestionBank]>> =
  {
    listInstalledSubjects,
    countInstalledQuestions,

    getPracticeQuestions: withGroups(getPracticeQuestions),
    getPracticeYearCounts,
    getAvailableYears,
    searchQuestions: withGroups(searchQuestions),
    getTopicTags,
    getQuestionsByTopicTag: withGroups(getQuestionsByTopicTag),
    getTopicQuestions: withGroups(getTopicQuestions),
    getAvailablePapers,
    getPaperQuestions: withGroups(getPaperQuestions),
    getPaperCatalogRows,
    getCollectionQuestions: withGroups(getCollectionQuestions),
    getTheoryQuestions: withGroups(getTheoryQuestions),
    getTheoryYears,
    getTheoryCount,
  };
