import type { StoredUser } from "#common/api/auth.ts";
import type { SchoolFeed } from "#common/api/school-life.ts";
import { isRecord } from "#common/is-record.ts";
import { KEYS } from "#common/session-keys.ts";
import { subKey } from "#common/slugs.ts";
import type { UserStats } from "./account/user-stats.ts";
import type { ErrorLogEntry } from "./error-log.ts";
import type { FeedbackPrefs } from "./feedback.ts";
import type { FeatureFlags } from "./flags.ts";
import type { FetchedAnnouncements } from "./home/announcements.ts";
import type { PomodoroDay, PomodoroState } from "./home/focus-timer.ts";
import type { VoiceMemory } from "./home/voice.ts";
import type { LessonPosition } from "./learn-engine/lesson-positions.ts";
import type { PartingWords } from "./leave.ts";
import type { NotificationPrefs } from "./notification-prefs.ts";
import type { StudyTask } from "./plan/study-tasks.ts";
import type { AttemptOutboxItem, OlderOutboxItem } from "./practice/history/attempt-upload.ts";
import type { MistakeLedger } from "./practice/history/mistake-ledger.ts";
import type { TheoryAttempt } from "./practice/papers/written-attempt.ts";
import type { TestResult } from "./practice/results.ts";
import type { QuestionReport } from "./practice/sitting/question-reports.ts";
import type { TestSession } from "./practice/test-session.ts";
import type { WaitingResult } from "./results-outbox.ts";
import { plainText, record } from "./storage.ts";
import type { StoredCatalog } from "./subjects/catalog.ts";
import type { ContentItemIndexEntry, ContentRelationship } from "./subjects/content-graph.ts";
import type {
  CachedExplainer,
  CachedLearningUnit,
  CachedLesson,
  CachedPractical,
} from "./subjects/synced-records.ts";
import type { ContentVersions } from "./subjects/versions.ts";

/** Every key that the pages keep in the browser's storage, by area. Types come from the areas themselves. */
export const stored = {
  // frame
  theme: plainText("vazuzevu_theme"),
  sidebarCollapsed: plainText("vazuzevu_sidebar_collapsed"),
  featureFlags: record<FeatureFlags>("vazuzevu_feature_flags", {}),
  reminderPrefs: record<Partial<NotificationPrefs>>("vazuzevu_notif_prefs", {}),
  feedbackPrefs: record<Partial<FeedbackPrefs>>("vazuzevu_feedback_prefs", {}),
  errorLog: record<ErrorLogEntry[]>("vazuzevu_error_log", []),

  // account (the first three are read through session.ts: most of the time they are not in local storage)
  token: plainText(KEYS.TOKEN),
  refreshToken: plainText(KEYS.REFRESH),
  sessionId: plainText(KEYS.SESSION_ID),
  tokenExpiry: plainText(KEYS.TOKEN_EXPIRY),
  user: record<StoredUser | null>(KEYS.USER, null),
  userNickname: plainText("vazuzevu_user_nickname"),
  userAvatar: plainText("vazuzevu_user_avatar"),
  role: plainText("vazuzevu_role"),
  setupComplete: plainText("vazuzevu_setup_complete"),
  setupCompleteUsers: record<unknown[]>("vazuzevu_setup_complete_users", []),
  userStats: record<UserStats>("vazuzevu_user_stats", {}),
  schoolFeed: record<Partial<SchoolFeed>>("vazuzevu_school_feed", {}),

  // subjects
  selectedSubject: plainText("vazuzevu_selected_subject"),
  subjectCatalog: record<StoredCatalog | null>("vazuzevu_subject_catalog", null, isRecord),
  contentVersions: record<ContentVersions>("vazuzevu_content_versions", {}),
  contentUpdatesPending: record<unknown[]>("vazuzevu_content_updates_pending", []),
  // How far the content sync has come: a moment by the server's clock.
  contentSyncCursor: plainText("vazuzevu_unified_sync_cursor", "1970-01-01T00:00:00.000Z"),
  contentRelationships: record<ContentRelationship[]>("vazuzevu_content_relationships", []),
  contentItemIndex: record<Record<string, ContentItemIndexEntry>>("vazuzevu_content_item_index", {}),

  // tests
  activeTest: record<TestSession | null>("active_test_session", null, isRecord),
  testHistory: record<TestResult[]>("test_history", []),
  lastTestResult: record<TestResult | null>("last_test_result", null, isRecord),
  // By the whole key, which `attemptKey` makes.
  theoryAttempt: (key: string) => record<Partial<TheoryAttempt>>(key, {}),
  mistakeLedger: record<MistakeLedger | null>("vazuzevu_mistake_ledger", null, isRecord),
  attemptOutbox: record<AttemptOutboxItem[]>("vazuzevu_history_outbox", []),
  olderAttemptOutbox: record<OlderOutboxItem[]>("vazuzevu_attempt_outbox", []),
  questionReportOutbox: record<QuestionReport[]>("vazuzevu_question_report_outbox", []),
  resultsOutbox: record<WaitingResult[]>("vazuzevu_results_outbox", []),

  // learning
  lessonPositions: record<Record<string, LessonPosition>>("vazuzevu_lesson_progress", {}),
  syncedLessons: record<CachedLesson[]>("vazuzevu_lessons_cache", []),
  syncedUnits: record<CachedLearningUnit[]>("vazuzevu_learning_units_cache", []),
  syncedExplainers: record<CachedExplainer[]>("vazuzevu_explainers_cache", []),
  syncedPracticals: record<CachedPractical[]>("vazuzevu_practicals_cache", []),

  // home and plan
  studyTasks: record<StudyTask[]>("vazuzevu_study_tasks", []),
  coveredSkills: (subject: string) => record<string[]>(`vazuzevu_covered_${subKey(subject)}`, []),
  xpLedger: record<Record<string, unknown>>("vazuzevu_xp_ledger", {}),
  focusSession: record<PomodoroState | null>("vazuzevu_pomo", null, isRecord),
  focusDay: record<PomodoroDay>("vazuzevu_pomo_today", { date: "", mins: 0, sessions: 0 }),
  voiceMemory: record<VoiceMemory>("vazuzevu_voice_memory", {}),
  savedQuotes: record<string[]>("vazuzevu_saved_quotes", []),
  // One exam for all, from before each had a date of its own; only read.
  olderExamDate: plainText("vazuzevu_exam_date"),
  olderExamName: plainText("vazuzevu_exam_name"),

  // for as long as the window
  firstFlagsApplied: plainText("vazuzevu_first_flags_applied", "", "sessionStorage"),
  googleSignInStartedAt: plainText("vazuzevu_oauth_pending_at", "", "sessionStorage"),
  partingWords: record<PartingWords | null>("vazuzevu_parting_words", null, isRecord, "sessionStorage"),
  announcements: record<FetchedAnnouncements | null>(
    "learn_announcements_cache",
    null,
    isRecord,
    "sessionStorage",
  ),
};
