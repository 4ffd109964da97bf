import type { Handlers, Mutations, Queries } from "../contract.ts";
import type { QuestionBank } from "./connection.ts";
import { applyContentSyncPage } from "./content/content-sync.ts";
import { countInstalledQuestions, listInstalledSubjects } from "./content/installed-subjects.ts";
import {
  getSubjectContentCounts,
  installSubjectBundle,
  removeSubjectContent,
} from "./content/subject-content.ts";
import { getCollectionQuestions } from "./questions/collections.ts";
import { getAvailablePapers, getPaperCatalogRows, getPaperQuestions } from "./questions/papers.ts";
import {
  getAvailableYears,
  getPracticeQuestions,
  getPracticeYearCounts,
  getQuestionsById,
} from "./questions/practice-questions.ts";
import { findQuestions } from "./questions/question-finder.ts";
import { withGroups } from "./questions/question-rows.ts";
import { searchQuestions } from "./questions/question-search.ts";
import { getTheoryCount, getTheoryQuestions, getTheoryYears } from "./questions/theory-questions.ts";
import { getQuestionsByTopicTag, getTopicQuestions, getTopicTags } from "./questions/topic-questions.ts";
import { restoreFlashcardProgress, updateFlashcardProgress } from "./study/flashcard-progress.ts";
import {
  countDueFlashcards,
  getFlashcardBoxCounts,
  insertGeneratedFlashcards,
  listFlashcardDecks,
  listFlashcardsBySubject,
} from "./study/flashcards.ts";
import { getActivityDates, getLearningEvents, recordLearningEvents } from "./study/learning-events.ts";
import { getLibraryItem, getLibraryUnit, getLibraryUnits, listLibraryItems } from "./study/library.ts";
import { getStudentProfile, saveStudentProfile } from "./study/student-profile.ts";
import { getSubjectCatalog } from "./study/study-modes.ts";
import { getQuestionSkills, getSkillUniverse, getSyllabus, getSyllabusTopicCount } from "./study/syllabus.ts";
import { listTestSessions, saveTestSession } from "./study/test-sessions.ts";

/** The function behind every channel that needs the question bank, under the channel's own name. */
export const bankHandlers: Handlers<Omit<Queries, "getLocalBundle"> & Mutations, [bank: QuestionBank]> = {
  listInstalledSubjects,
  countInstalledQuestions,
  getSubjectContentCounts,
  getSubjectCatalog,
  installSubjectBundle,
  removeSubjectContent,
  applyContentSyncPage,

  getPracticeQuestions: withGroups(getPracticeQuestions),
  getPracticeYearCounts,
  getAvailableYears,
  searchQuestions: withGroups(searchQuestions),
  findQuestions,
  getTopicTags,
  getQuestionsByTopicTag: withGroups(getQuestionsByTopicTag),
  getTopicQuestions: withGroups(getTopicQuestions),
  getQuestionsById: withGroups(getQuestionsById),
  getAvailablePapers,
  getPaperQuestions: withGroups(getPaperQuestions),
  getPaperCatalogRows,
  getCollectionQuestions: withGroups(getCollectionQuestions),
  getTheoryQuestions: withGroups(getTheoryQuestions),
  getTheoryYears,
  getTheoryCount,

  listFlashcardsBySubject,
  listFlashcardDecks: (bank, subject) => listFlashcardDecks(bank, subject, new Date()),
  countDueFlashcards: (bank, subject) => countDueFlashcards(bank, subject, new Date()),
  getFlashcardBoxCounts: (bank, subject) => getFlashcardBoxCounts(bank, subject, new Date()),
  updateFlashcardProgress: (bank, card, box) => updateFlashcardProgress(bank, card, box, new Date()),
  restoreFlashcardProgress,
  insertGeneratedFlashcards: (bank, subject, cards) =>
    insertGeneratedFlashcards(bank, subject, cards, new Date()),

  getSyllabus,
  getSyllabusTopicCount,
  getSkillUniverse,
  getQuestionSkills,
  listLibraryItems,
  getLibraryItem,
  getLibraryUnits,
  getLibraryUnit,

  saveTestSession,
  listTestSessions,
  recordLearningEvents: (bank, answers) => recordLearningEvents(bank, answers, new Date()),
  getLearningEvents,
  getActivityDates,
  getStudentProfile,
  saveStudentProfile: (bank, patch) => saveStudentProfile(bank, patch, new Date()),
};
