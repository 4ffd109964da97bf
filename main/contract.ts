import * as z from "zod";
import type {
  Fingerprint,
  NamedText,
  Place,
  PlaceMark,
  StorageChanges,
  StorageContent,
  StorageMark,
} from "#common/kept-storage.ts";
import type {
  ContentSyncCounts,
  FileResult,
  FlashcardBoxCount,
  FlashcardDeck,
  FlashcardRow,
  LearningEvent,
  LibraryItem,
  LibraryListItem,
  LibraryUnitSummary,
  MediaPrefetchResult,
  PackageDownloadProgress,
  PackageDownloadRequest,
  PackageDownloadResult,
  PackageInstallProgress,
  PackageInstallRequest,
  PackageInstallResult,
  PackagePayload,
  PaperCatalogRow,
  PaperInfo,
  QuestionHit,
  QuestionRow,
  RestoreResult,
  SkillUniverseEntry,
  StudentProfile,
  StudyModeCounts,
  SubjectBundle,
  SubjectContentCounts,
  SyllabusRow,
  TestCopy,
  TestSessionRow,
  TopicTag,
  UpdateCheckResult,
  UpdateErrorEvent,
  UpdateManualEvent,
  UpdateReadyEvent,
  YearCount,
} from "#common/records.ts";

/*
 * Every channel between a page and the main process, once. The handlers, the members of
 * `window.vazuzevu` and the types that pages use are all derived from these tables; pages import
 * types only, and the bridge script gets its list of members from here when it is built.
 */

// ---------------------------------------------------------------- the question bank's typed channels

type Positions = readonly z.ZodType[];

/** What a page may pass: a position that may be absent may be left out. */
type Inputs<P extends Positions> = P extends readonly [
  infer First extends z.ZodType,
  ...infer Rest extends Positions,
]
  ? undefined extends z.input<First>
    ? [argument?: z.input<First>, ...rest: Inputs<Rest>]
    : [argument: z.input<First>, ...rest: Inputs<Rest>]
  : [];

/** What the function behind the channel receives: every position, checked. */
type Outputs<P extends Positions> = { [K in keyof P]: z.output<P[K]> };

export interface Channel<P extends Positions = Positions, Answer = unknown> {
  positions: P;
  /** Carries the answer's type only. */
  answer?: Answer;
}

const takes = <const P extends Positions>(...positions: P) => ({
  gives: <Answer>(): Channel<P, Answer> => ({ positions }),
});

const text = z.string();
const someText = z.string().min(1);
const subject = someText;
const slug = someText;
const textOrNumber = z.union([z.string(), z.number()]);
const limit = textOrNumber.nullish();
const dealLimit = z.int().min(1).max(200).nullish();
const isoDate = z.string().regex(/^\d{4}-\d{2}-\d{2}$/, "expected YYYY-MM-DD");
const anyRecord = z.record(z.string(), z.unknown());
const rows = z.array(anyRecord).optional();
const syncRows = z
  .array(z.object({ payload: anyRecord, slug: someText }))
  .max(600)
  .optional();
const syncIds = z.array(text).max(600).optional();

/** The classes that the application serves. */
const SUPPORTED_STAGES = ["SS3"] as const;

const packagePayload = z.object({
  questions: rows,
  questionGroups: rows,
  flashcards: rows,
  syllabus: rows,
  library: rows,
}) satisfies z.ZodType<PackagePayload>;

const learningEvent = z.object({
  id: someText,
  /** For the legacy pages, whose learner model reads each student's own. */
  studentId: text.optional(),
  itemId: text.default(""),
  skillIds: z.array(text).default([]),
  difficulty: z.number().optional(),
  correct: z.boolean(),
  timestamp: z.int().optional(),
  responseTimeMs: z.int().nullish(),
  chosenOptionId: text.nullish(),
});

const examTrack = z.object({
  examType: someText,
  examDate: isoDate.nullish(),
  subjects: z.array(text).default([]),
});

export const queries = {
  listInstalledSubjects: takes().gives<string[]>(),
  countInstalledQuestions: takes().gives<number>(),
  getLocalBundle: takes(slug).gives<SubjectBundle | null>(),
  getTopicTags: takes(subject).gives<TopicTag[]>(),
  getQuestionsByTopicTag: takes(subject, z.array(z.string().min(1).max(200)).min(1).max(20), dealLimit).gives<
    QuestionRow[]
  >(),
  getQuestionsById: takes(z.array(someText).max(600)).gives<QuestionRow[]>(),
  getTopicQuestions: takes(subject, z.string().min(1).max(200), dealLimit).gives<QuestionRow[]>(),
  listFlashcardDecks: takes(subject).gives<FlashcardDeck[]>(),
  listFlashcardsBySubject: takes(subject, text.nullish()).gives<FlashcardRow[]>(),
  countDueFlashcards: takes(subject).gives<number>(),
  getFlashcardBoxCounts: takes(subject).gives<FlashcardBoxCount[]>(),
  getStudentProfile: takes().gives<StudentProfile>(),
  getPracticeQuestions: takes(subject, textOrNumber.nullish(), limit).gives<QuestionRow[]>(),
  getTheoryQuestions: takes(
    subject,
    z
      .object({
        examType: text.nullish(),
        year: textOrNumber.nullish(),
        topic: text.nullish(),
        limit,
      })
      .nullish(),
  ).gives<QuestionRow[]>(),
  getTheoryCount: takes(subject).gives<number>(),
  getTheoryYears: takes(subject).gives<YearCount[]>(),
  getPracticeYearCounts: takes(subject).gives<YearCount[]>(),
  getAvailablePapers: takes(subject).gives<PaperInfo[]>(),
  getPaperQuestions: takes(
    subject,
    z.object({ examBody: text, year: textOrNumber, paper: textOrNumber }),
  ).gives<QuestionRow[]>(),
  getPaperCatalogRows: takes(subject).gives<PaperCatalogRow[]>(),
  getCollectionQuestions: takes(
    subject,
    z.object({
      collectionId: z.string().max(200).nullish(),
      examBody: z.string().max(40).nullish(),
      year: textOrNumber.nullish(),
      paper: z.int().min(1).max(3).nullish(),
      novel: z.enum(["none", "year", "lekki"]).nullish(),
    }),
  ).gives<QuestionRow[]>(),
  getAvailableYears: takes(subject).gives<string[]>(),
  searchQuestions: takes(subject, text.nullish(), limit).gives<QuestionRow[]>(),
  findQuestions: takes(z.array(subject).max(100), z.string().max(2000)).gives<QuestionHit[]>(),
  getSyllabus: takes(subject, text.nullish()).gives<SyllabusRow[]>(),
  getSubjectContentCounts: takes(subject).gives<SubjectContentCounts>(),
  getSubjectCatalog: takes(subject).gives<StudyModeCounts>(),
  listLibraryItems: takes(subject, z.enum(["note", "video"])).gives<LibraryListItem[]>(),
  getLibraryItem: takes(someText).gives<LibraryItem | null>(),
  getLibraryUnits: takes(subject).gives<LibraryUnitSummary[]>(),
  getLibraryUnit: takes(subject, someText).gives<LibraryItem[]>(),
  listTestSessions: takes().gives<TestSessionRow[]>(),
  // Null is refused here, unlike in the other limits: an absent limit has a default of its own.
  getLearningEvents: takes(z.int().min(1).max(100_000).optional()).gives<LearningEvent[]>(),
  getActivityDates: takes().gives<string[]>(),
  getSkillUniverse: takes(subject).gives<SkillUniverseEntry[]>(),
  getQuestionSkills: takes(subject).gives<string[]>(),
  getSyllabusTopicCount: takes(subject).gives<number>(),
};

export const mutations = {
  updateFlashcardProgress: takes(someText, z.int()).gives<number>(),
  restoreFlashcardProgress: takes(
    someText,
    z
      .object({
        box: z.int().nullable(),
        lastReviewed: z.string().max(40).nullable(),
        nextReview: z.string().max(40).nullable(),
      })
      .nullable(),
  ).gives<number | null>(),
  insertGeneratedFlashcards: takes(
    subject,
    z.array(z.object({ front: text, back: text, tags: z.array(text).optional() })).max(100),
  ).gives<number>(),
  saveTestSession: takes(
    z.object({
      id: someText,
      subject: someText,
      examType: text.nullish(),
      score: z.number(),
      total: z.number(),
      startedAt: text,
      endedAt: text,
      answers: z.unknown().optional(),
    }),
  ).gives<string>(),
  applyContentSyncPage: takes(
    z.object({
      flashcards: syncRows,
      syllabus: syncRows,
      library: syncRows,
      deletions: z.object({ flashcard: syncIds, syllabus_node: syncIds, library_item: syncIds }).optional(),
    }),
  ).gives<ContentSyncCounts>(),
  saveStudentProfile: takes(
    z.object({
      gradeLevel: z.enum(SUPPORTED_STAGES).nullish(),
      examTrack: z.boolean().optional(),
      examTypes: z.array(text).optional(),
      examDate: isoDate.nullish(),
      examTracks: z.array(examTrack).optional(),
      department: text.nullish(),
    }),
  ).gives<StudentProfile>(),
  installSubjectBundle: takes(slug, packagePayload).gives<number>(),
  removeSubjectContent: takes(slug).gives<true>(),
  recordLearningEvents: takes(z.array(learningEvent).max(500)).gives<number>(),
};

export type Queries = typeof queries;
export type Mutations = typeof mutations;

type Ask<C> = C extends Channel<infer P, infer Answer> ? (...args: Inputs<P>) => Promise<Answer> : never;
type Answerer<C, Given extends unknown[]> =
  C extends Channel<infer P, infer Answer> ? (...args: [...Given, ...Outputs<P>]) => Answer : never;

/**
 * The function behind each channel: it receives what the main process gives it, then what the page
 * passed. A channel that nobody answers does not compile.
 */
export type Handlers<Table, Given extends unknown[]> = {
  [Name in keyof Table]: Answerer<Table[Name], Given>;
};

// ---------------------------------------------------------------- every other member of the bridge

/** How a member travels: `request` waits for an answer, `sync` stops the page until it has one. */
export type Kind = "request" | "sync" | "send" | "event" | "event-once";

export interface Member<K extends Kind = Kind, Args extends unknown[] = never[], Answer = unknown> {
  kind: K;
  channel: string;
  /** Carries the types only. */
  shape?: (...args: Args) => Answer;
}

const request = <Args extends unknown[], Answer>(channel: string): Member<"request", Args, Answer> => ({
  kind: "request",
  channel,
});
const sync = <Args extends unknown[], Answer>(channel: string): Member<"sync", Args, Answer> => ({
  kind: "sync",
  channel,
});
const event = <Payload extends unknown[]>(channel: string): Member<"event", Payload, void> => ({
  kind: "event",
  channel,
});

interface SaveFileOptions {
  data: string;
  defaultName?: string;
  filters?: { name: string; extensions: string[] }[];
}

export const members = {
  getDeviceId: request<[], string>("get-device-id"),
  getUserDataPath: request<[], string>("get-user-data-path"),
  getAppVersion: request<[], string>("get-app-version"),
  saveFile: request<[options?: SaveFileOptions], FileResult>("save-file"),
  openExternal: request<[url: string], boolean>("open-external"),
  clipboardWriteText: request<[text?: string | null], true>("clipboard-write-text"),
  clipboardReadText: request<[], string>("clipboard-read-text"),
  notify: request<[options?: { title?: string; body?: string }], boolean>("notify"),
  log: { kind: "send", channel: "log" } as Member<"send", [level: string, ...values: unknown[]], void>,
  onOAuthCallback: { kind: "event-once", channel: "deep-link" } as Member<"event-once", [url: string], void>,
  onOAuthCallbackRepeat: event<[url: string]>("deep-link"),
  onCommandPaletteToggle: event<[]>("command-palette:toggle"),
  onNavigateSettings: event<[]>("navigate:settings"),
};

export const groups = {
  db: {
    init: request<
      [options?: { subjects?: string[]; pendingBundles?: Record<string, PackagePayload> }],
      { ok: true }
    >("db:init"),
    call: sync<[method: string, args: unknown[]], unknown>("db:call"),
    /** When a new bank last took the place of a damaged one, with the subjects as they ship; null for never. */
    renewedAt: request<[], string | null>("db:renewed-at"),
    onRenewed: event<[]>("db:renewed"),
  },
  backup: {
    exportBackup: request<[password: string, localState: Record<string, unknown>], FileResult>(
      "backup:export",
    ),
    importBackup: request<[password: string], RestoreResult>("backup:import"),
    /** For a page that has no room for its half of the backup: the bank is as it was before the import. */
    undoImport: request<[], void>("backup:undo-import"),
  },
  media: {
    resolveImage: request<[reference: string], string | null>("media:resolve-image"),
    prefetchSubject: request<[slug: string], MediaPrefetchResult>("media:prefetch-subject"),
    onPrefetchProgress: event<[progress: MediaPrefetchResult & { slug: string }]>("media:prefetch-progress"),
  },
  content: {
    download: request<[request: PackageDownloadRequest], PackageDownloadResult>("content:download"),
    installPackage: request<[request: PackageInstallRequest], PackageInstallResult>(
      "content:install-package",
    ),
    onInstallProgress: event<[progress: PackageInstallProgress]>("content:install-progress"),
    readPackage: request<[slug: string], Uint8Array | null>("content:read-package"),
    cleanupPackage: request<[slug: string], true>("content:cleanup-package"),
    resumeOffset: request<[slug: string], number>("content:resume-offset"),
    onProgress: event<[progress: PackageDownloadProgress]>("content:download-progress"),
  },
  runningTest: {
    begin: request<[session: string], void>("running-test:begin"),
    note: request<[progress: string], void>("running-test:note"),
    leftBehind: request<[], TestCopy[]>("running-test:left-behind"),
    forget: request<[], void>("running-test:forget"),
  },
  disk: {
    /** There is hardly room left for what the student does. */
    isFull: request<[], boolean>("disk:is-full"),
  },
  /** The archive of what each student did on this computer. */
  records: {
    /** Asked by every page before its own scripts run; null when its storage is as it should be. */
    begin: sync<[mark: StorageMark | null, keys: string[]], StorageContent | null>("records:begin"),
    /** The changed values follow in parts, so that no key press waits for a long one. */
    part: request<[text: string], void>("records:part"),
    /** Ends the parts. False when the archive lacks more than these changes. */
    save: request<[changes: StorageChanges], boolean>("records:save"),
    /** The names of what the archive lacks or has otherwise. */
    compare: request<[place: Place, student: string, prints: Fingerprint[]], string[]>("records:compare"),
    compareNow: sync<[place: Place, student: string, prints: Fingerprint[]], string[]>("records:compare-now"),
    /** The records of this account take the place of those that are here, once these changes are archived. */
    enter: sync<[account: string, changes: StorageChanges, text: string], StorageContent>("records:enter"),
    /** What the learning store has to hold; null when it has at least as much. */
    learning: request<[mark: PlaceMark], { revision: number; records: NamedText[] } | null>(
      "records:learning",
    ),
    saveLearning: request<[mark: PlaceMark, records: NamedText[], isComplete: boolean], boolean>(
      "records:save-learning",
    ),
    /** This student's records, or the "computer"'s own, are gone for good. */
    forget: sync<[student: string], StorageContent>("records:forget"),
  },
  updates: {
    onUpdateReady: event<[update: UpdateReadyEvent]>("update:ready"),
    onUpdateManual: event<[update: UpdateManualEvent]>("update:manual"),
    onUpdateError: event<[failure: UpdateErrorEvent]>("update:error"),
    restartAndInstall: request<[], void>("update:restart-and-install"),
    checkNow: request<[], UpdateCheckResult>("update:check-now"),
  },
};

/** The members of `window.vazuzevuSecure`, the narrow door to the enciphered session store. */
export const secureMembers = {
  available: sync<[], boolean>("secure-session:available"),
  get: sync<[key: string], string | null>("secure-session:get"),
  set: sync<[key: string, value: string], boolean>("secure-session:set"),
  remove: sync<[key: string], boolean>("secure-session:remove"),
};

// ---------------------------------------------------------------- the pages' types

type MemberFunction<M> =
  M extends Member<infer K, infer Args, infer Answer>
    ? K extends "request"
      ? (...args: Args) => Promise<Answer>
      : K extends "event" | "event-once"
        ? (callback: (...payload: Args) => void) => () => void
        : (...args: Args) => Answer
    : never;
type MemberFunctions<Table> = { readonly [Name in keyof Table]: MemberFunction<Table[Name]> };

export type VazuzevuBridge = MemberFunctions<typeof members> & {
  readonly [Group in keyof typeof groups]: MemberFunctions<(typeof groups)[Group]>;
} & {
  readonly query: { readonly [Name in keyof Queries]: Ask<Queries[Name]> };
  readonly mutation: { readonly [Name in keyof Mutations]: Ask<Mutations[Name]> };
};

export type SecureBridge = MemberFunctions<typeof secureMembers>;

// ---------------------------------------------------------------- what the bridge script is built from

/** One typed member: how many positions it always sends, and which of them go as null when absent. */
export interface TypedMember {
  positions: number;
  absentAsNull: number[];
}

export interface BridgeTable {
  members: Record<string, { kind: Kind; channel: string }>;
  groups: Record<string, Record<string, { kind: Kind; channel: string }>>;
  secure: Record<string, { kind: Kind; channel: string }>;
  typed: { query: Record<string, TypedMember>; mutation: Record<string, TypedMember> };
}

/** Plain data, so that the bridge script of every page carries neither the schemas nor their validator. */
export function bridgeTable(): BridgeTable {
  const typed = (table: Record<string, Channel>) =>
    Object.fromEntries(
      Object.entries(table).map(([name, { positions }]) => {
        const absentAsNull = positions.flatMap((position, at) =>
          position.safeParse(null).success ? [at] : [],
        );
        return [name, { positions: positions.length, absentAsNull }];
      }),
    );
  return {
    members,
    groups,
    secure: secureMembers,
    typed: { query: typed(queries), mutation: typed(mutations) },
  };
}
