import { index, integer, real, sqliteTable, text } from "drizzle-orm/sqlite-core";

/*
 * All tables, columns and indexes of the question bank. Opening the file creates missing ones and never drops any, so
 * later versions only add lines here. A column that is added to an existing table may be NOT NULL only with a default.
 */

export const questions = sqliteTable(
  "questions",
  {
    id: text("id").primaryKey(),
    subject: text("subject").notNull(),
    year: text("year"),
    examType: text("exam_type"),
    questionText: text("question_text").notNull(),
    /** JSON: option letter to option text. */
    options: text("options"),
    correctAnswer: text("correct_answer"),
    /** On a written question its model answer or marking scheme. */
    explanation: text("explanation"),
    imageUrl: text("image_url"),
    skillId: text("skill_id"),
    topic: text("topic"),
    questionType: text("question_type").notNull().default("mcq"),
    groupId: text("group_id"),
    groupPosition: integer("group_position"),
    clozeGap: integer("cloze_gap"),
    /** JSON: formatting spans over the stem, and for each option letter over its text. */
    textSpans: text("text_spans"),
    optionSpans: text("option_spans"),
    novelTitle: text("novel_title"),
    /** "historical": the novel is no longer set, so its questions stay out of general practice. */
    novelStatus: text("novel_status"),
    /** Null means paper 1. */
    paper: integer("paper"),
    paperSection: text("paper_section"),
    questionNumber: integer("question_number"),
    marks: integer("marks"),
    collectionId: text("collection_id"),
    collectionKind: text("collection_kind"),
    collectionLabel: text("collection_label"),
    collectionStatus: text("collection_status"),
    collectionPosition: integer("collection_position"),
    collectionCode: text("collection_code"),
    collectionRevision: integer("collection_revision"),
    collectionSet: integer("collection_set"),
    collectionExpected: integer("collection_expected"),
  },
  (table) => [
    // No index on the text: searches match substrings, which it couldn't serve, and it took a fifth of the file.
    index("idx_questions_subject_year").on(table.subject, table.year),
    index("idx_questions_skill").on(table.skillId),
    index("idx_questions_type").on(table.questionType),
    index("idx_questions_group").on(table.groupId, table.groupPosition),
    index("idx_questions_collection").on(table.subject, table.collectionId, table.collectionPosition),
    index("idx_questions_paper").on(table.subject, table.examType, table.year, table.paper),
  ],
);

/** The text that grouped questions share: a passage, a cloze text, a table. */
export const questionGroups = sqliteTable("question_groups", {
  id: text("id").primaryKey(),
  subject: text("subject").notNull(),
  kind: text("kind").notNull().default("passage"),
  instructions: text("instructions"),
  body: text("body").notNull(),
  bodySpans: text("body_spans"),
  imageUrl: text("image_url"),
  year: text("year"),
  examType: text("exam_type"),
  metadata: text("metadata"),
});

export const flashcards = sqliteTable(
  "flashcards",
  {
    id: text("id").primaryKey(),
    subject: text("subject").notNull(),
    /** Null is the general deck. "ai-generated" are the student's own cards, which no install touches. */
    deckId: text("deck_id"),
    front: text("front").notNull(),
    back: text("back").notNull(),
    tags: text("tags"),
  },
  (table) => [index("idx_flashcards_subject").on(table.subject, table.deckId)],
);

/** A card without a row has never been graded. */
export const flashcardProgress = sqliteTable("flashcard_progress", {
  flashcardId: text("flashcard_id").primaryKey(),
  box: integer("box").default(1),
  nextReview: text("next_review"),
  lastReviewed: text("last_reviewed"),
});

export const syllabusContent = sqliteTable(
  "syllabus_content",
  {
    id: text("id").primaryKey(),
    subject: text("subject").notNull(),
    part: text("part"),
    topic: text("topic").notNull(),
    content: text("content"),
    subtopics: text("subtopics"),
    objectives: text("objectives"),
    keywords: text("keywords"),
    examBodies: text("exam_bodies"),
  },
  (table) => [index("idx_syllabus_subject").on(table.subject)],
);

export const libraryContent = sqliteTable(
  "library_content",
  {
    id: text("id").primaryKey(),
    subject: text("subject").notNull(),
    unitId: text("unit_id"),
    title: text("title").notNull(),
    /** Not reliable in older rows: any row with a video URL is a video. */
    type: text("type").default("notes"),
    videoUrl: text("video_url"),
    quizData: text("quiz_data"),
    content: text("content"),
  },
  (table) => [index("idx_library_subject").on(table.subject)],
);

export const testSessions = sqliteTable("test_sessions", {
  id: text("id").primaryKey(),
  subject: text("subject").notNull(),
  examType: text("exam_type"),
  score: integer("score"),
  total: integer("total"),
  startedAt: text("started_at"),
  endedAt: text("ended_at"),
  answers: text("answers"),
});

/** One row, number 1. Only a restored backup writes it. */
export const studentStats = sqliteTable("student_stats", {
  id: integer("id").primaryKey().default(1),
  streak: integer("streak").default(0),
  questionsSolved: integer("questions_solved").default(0),
  accuracy: real("accuracy").default(0),
  lastActiveDate: text("last_active_date"),
});

export const learningEvents = sqliteTable(
  "learning_events",
  {
    id: text("id").primaryKey(),
    studentId: text("student_id").notNull(),
    itemId: text("item_id").notNull(),
    skillIds: text("skill_ids").notNull(),
    difficulty: real("difficulty").notNull(),
    correct: integer("correct").notNull(),
    timestamp: integer("timestamp").notNull(),
    responseTimeMs: integer("response_time_ms"),
    chosenOptionId: text("chosen_option_id"),
  },
  (table) => [
    index("idx_le_student").on(table.studentId, table.timestamp),
    index("idx_le_time").on(table.timestamp),
  ],
);

/** Where a subject's rows came from. A subject without a row here came from a shipped bundle. */
export const subjectContentSource = sqliteTable("subject_content_source", {
  subject: text("subject").primaryKey(),
  source: text("source").$type<"bundle" | "server">().notNull(),
  version: text("version"),
  updatedAt: text("updated_at"),
  /** 1 once the content sync has changed its cards, topics or notes. */
  isSynced: integer("is_synced"),
});

/** Subjects with a full-text index; see `word-index.ts`. */
export const indexedSubjects = sqliteTable("indexed_subjects", {
  subject: text("subject").primaryKey(),
  /** The install time of the indexed package. */
  version: text("version").notNull(),
});

/** One row, number 1. */
export const studentProfile = sqliteTable("student_profile", {
  id: integer("id").primaryKey().default(1),
  gradeLevel: text("grade_level"),
  examTrack: integer("exam_track").default(0),
  examTypes: text("exam_types"),
  examDate: text("exam_date"),
  examTracks: text("exam_tracks"),
  department: text("department"),
  onboardingVersion: integer("onboarding_version").default(1),
  createdAt: text("created_at"),
  updatedAt: text("updated_at"),
});

/** One row: the student whose rows the tables hold, and the revision that was last archived. */
export const studentMark = sqliteTable("student_mark", {
  id: integer("id").primaryKey().default(1),
  student: text("student").notNull(),
  revision: integer("revision").notNull(),
});

/** The student's rows that changed since then, each as table and id: "learning_events/e1". */
export const uncopiedRows = sqliteTable("uncopied_rows", { name: text("name").primaryKey() });

/** One student's work. It is moved to the archive while another student is signed in (`study/student-rows.ts`). */
export const studentTables = [testSessions, flashcardProgress, studentStats, learningEvents, studentProfile];

/** Shared by all students of this computer. */
const computerTables = [
  questions,
  questionGroups,
  flashcards,
  syllabusContent,
  libraryContent,
  subjectContentSource,
  indexedSubjects,
  studentMark,
  uncopiedRows,
];

export const tables = [...computerTables, ...studentTables];
