import * as z from "zod";
import { subject } from "../contract.ts";

const text = z.string();
const someText = text.min(1);
const optionalText = text.nullish();
const textOrNumber = z.union([text, z.number()]);
const limit = textOrNumber.nullish();
const texts = z.array(text).optional();
const rows = z.array(z.record(text, z.unknown())).optional();
const ids = z.array(textOrNumber).max(5000);

export const packagePayload = z.looseObject({
  questions: rows,
  flashcards: rows,
  syllabus: rows,
  library: rows,
});

const card = z.looseObject({
  id: textOrNumber.optional(),
  deck_id: text.optional(),
  front: text.optional(),
  back: text.optional(),
  q: text.optional(),
  a: text.optional(),
  tags: texts,
});

const syncedCard = z.looseObject({
  id: textOrNumber,
  deck_id: text.optional(),
  front: text.optional(),
  back: text.optional(),
  tags: texts,
});

const syncedSyllabusNode = z.looseObject({
  id: textOrNumber,
  part: text.optional(),
  topic: text.optional(),
  content: text.optional(),
  subtopics: texts,
  objectives: texts,
  keywords: texts,
  exam_bodies: texts,
});

const syncedLibraryItem = z.looseObject({
  id: textOrNumber,
  unit_id: optionalText,
  title: text.optional(),
  type: text.optional(),
  video_url: optionalText,
  content: text.optional(),
});

const learningEvent = z.object({
  id: someText,
  studentId: someText,
  itemId: someText,
  skillIds: texts,
  difficulty: z.number(),
  correct: z.union([z.boolean(), z.number()]),
  timestamp: z.number(),
  responseTimeMs: z.number().nullish(),
  chosenOptionId: textOrNumber.nullish(),
});

const studentProfilePatch = z.looseObject({
  gradeLevel: optionalText,
  examTrack: z.boolean().optional(),
  examTypes: texts,
  examDate: optionalText,
  department: optionalText,
});

/** The functions that the legacy pages may call, with their arguments. None may take SQL. */
export const SCHEMAS = {
  getPracticeQuestions: [subject, limit, limit],
  getAvailableYears: [subject],
  searchQuestions: [subject, optionalText, optionalText, limit],
  getTheoryQuestions: [
    subject,
    z.object({ examType: optionalText, year: textOrNumber.nullish(), topic: optionalText, limit }).nullish(),
  ],
  getTheoryCount: [subject],
  getPrescribedNovels: [subject],
  getNovelQuestions: [someText, limit],
  getInstalledSubjectSlugs: [],
  verifyData: [],
  installBundle: [someText, packagePayload],

  getFlashcards: [subject, optionalText],
  getFlashcardDecks: [subject],
  getFlashcardBoxCounts: [subject],
  updateFlashcardProgress: [someText, z.number()],
  insertGeneratedFlashcards: [subject, z.array(card).max(2000)],
  getSyllabus: [subject, optionalText],
  getLibraryUnits: [subject],
  getLibraryUnit: [subject, someText],
  upsertSyncedFlashcard: [syncedCard, someText],
  upsertSyncedSyllabusNode: [syncedSyllabusNode, someText],
  upsertSyncedLibraryItem: [syncedLibraryItem, someText],
  getContentIdsForSubject: [someText, someText],
  deleteFlashcardsByIds: [ids],
  deleteSyllabusByIds: [ids],
  deleteLibraryItemsByIds: [ids],
  saveLearningEvent: [learningEvent],
  getLearningEvents: [optionalText],
  getStudentProfile: [z.record(text, z.unknown()).nullish()],
  saveStudentProfile: [studentProfilePatch],
} satisfies Record<string, z.ZodType[]>;
