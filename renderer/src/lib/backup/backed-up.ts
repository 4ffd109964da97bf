import { isRecord } from "#common/is-record.ts";
import { getPlanSubjects, type UserStats } from "../account/user-stats.ts";
import type { MyCard } from "../flashcards/own-cards.ts";
import { isPracticalResult } from "../lessons/legacy-records.ts";
import type { StudyTask } from "../plan/study-tasks.ts";
import { isResult, joinResults, type TestResult } from "../practice/results.ts";
import { stored } from "../storage/stored.ts";
import type { ContentVersions } from "../subjects/versions.ts";

/*
 * The stored values that a backup contains, and how each is merged when it is restored: work is joined with newer work on
 * this computer, and settings are replaced by the backup's.
 */

/** Returns the merged value. Undefined keeps the present one, such as if the saved value is invalid. */
type Join = (saved: unknown, here: unknown, installed: string[]) => unknown;

const KEYS: Record<string, Join> = {
  [stored.userStats.key]: ofRecords<UserStats>((saved, here) => ({
    ...here,
    ...saved,
    subjects: union(getPlanSubjects(saved), getPlanSubjects(here)),
  })),
  [stored.testHistory.key]: ofLists<TestResult>(isResult, (saved, here) => joinResults(here, saved)),
  [stored.contentVersions.key]: ofRecords<ContentVersions>((saved, here, installed) => ({
    ...Object.fromEntries(Object.entries(saved).filter(([slug]) => installed.includes(slug))),
    ...here,
  })),
  [stored.studyTasks.key]: ofLists<StudyTask>(isRecord, (saved, here) => {
    const done = new Map(saved.filter(({ completed }) => completed).map((task) => [task.id, task]));
    const tasks = here.map((task) => (task.completed ? task : (done.get(task.id) ?? task)));
    return [...tasks, ...unknownAmong(saved, here, ({ id }) => id)];
  }),
  [stored.dailyTasksAddedOn.key]: (saved, here) => latest(saved, here, (day) => day),
  [stored.completedLessons.key]: joinedTexts(),
  [stored.playedLessons.key]: joinedTexts(),
  [stored.savedQuotes.key]: joinedTexts(),
  [stored.studyDays.key]: joinedTexts(),
  [stored.readingProgress.key]: latestOfEach(),
  [stored.lessonPositions.key]: latestOfEach(),
  [stored.reminderPrefs.key]: asSaved,
  [stored.voicePrefs.key]: asSaved,
  [stored.readerPrefs.key]: asSaved,
  vazuzevu_exam_info: (saved) => saved,
  [stored.focusSession.key]: latestBy("savedAt"),
  [stored.focusDay.key]: latestBy("date"),
};

/** Key prefixes of values that exist for each subject. */
const BEGINNINGS: Record<string, Join> = {
  [stored.topicBoard("").key]: asSaved,
  [stored.practicalResult("").key]: bestPractical,
  // Answers to written papers, which exist nowhere else.
  theory_attempt_: latestBy("updatedAt"),
  [stored.playedLessonsOf("").key]: joinedTexts(),
  [stored.finishedReadings("").key]: joinedTexts(),
  [stored.coveredSkills("").key]: joinedTexts(),
  [stored.ownFlashcards("").key]: ofLists<MyCard>(isRecord, (saved, here) => [
    ...here,
    // Older cards have no id.
    ...unknownAmong(saved, here, ({ q, a }) => `${q}\n${a}`),
  ]),
};

/** Returns how a key's value is merged; undefined for keys that backups don't contain. */
export function joinFor(key: string): Join | undefined {
  if (Object.hasOwn(KEYS, key)) return KEYS[key];
  const beginning = Object.keys(BEGINNINGS).find((beginning) => key.startsWith(beginning));
  return beginning === undefined ? undefined : BEGINNINGS[beginning];
}

export const isBackupKey = (key: string) => joinFor(key) !== undefined;

function asSaved(saved: unknown) {
  return isRecord(saved) ? saved : undefined;
}

function bestPractical(saved: unknown, here: unknown) {
  if (!isPracticalResult(saved)) return undefined;
  return isPracticalResult(here) && here.score >= saved.score ? here : saved;
}

function ofRecords<T extends object>(join: (saved: T, here: T, installed: string[]) => T): Join {
  return (saved, here, installed) =>
    isRecord(saved) ? join(saved as T, (isRecord(here) ? here : {}) as T, installed) : undefined;
}

function ofLists<Entry>(
  isSound: (entry: unknown) => boolean,
  join: (saved: Entry[], here: Entry[]) => Entry[],
): Join {
  const entriesIn = (list: unknown) => (Array.isArray(list) ? (list.filter(isSound) as Entry[]) : []);
  return (saved, here) => (Array.isArray(saved) ? join(entriesIn(saved), entriesIn(here)) : undefined);
}

function joinedTexts() {
  return ofLists<string>(
    (entry) => typeof entry === "string",
    (saved, here) => union(here, saved),
  );
}

function latestBy(field: string): Join {
  return (saved, here) => (isRecord(saved) ? latest(saved, here, momentIn(field)) : undefined);
}

/** Merges records by id, keeping the later one of each. */
function latestOfEach() {
  return ofRecords<Record<string, unknown>>((saved, here) => ({
    ...here,
    ...Object.fromEntries(
      Object.entries(saved)
        .filter(([, entry]) => isRecord(entry))
        .map(([id, entry]) => [id, latest(entry, here[id], momentIn("updatedAt"))]),
    ),
  }));
}

function latest(saved: unknown, here: unknown, momentOf: (value: unknown) => unknown) {
  const [before, now] = [momentOf(saved), momentOf(here)] as [string, string];
  return now === undefined || before > now ? saved : here;
}

function momentIn(field: string) {
  return (value: unknown) => (isRecord(value) ? value[field] : undefined);
}

const unknownAmong = <Entry>(saved: Entry[], here: Entry[], nameOf: (entry: Entry) => unknown) => {
  const known = new Set(here.map(nameOf));
  return saved.filter((entry) => !known.has(nameOf(entry)));
};

const union = (one: string[], other: string[]) => [...new Set([...one, ...other])];
