import { toSlug } from "#common/slugs.ts";
import { MARK_KEY, readMark } from "#common/storage-archive.ts";
import { nextTask } from "~/lib/next-task.ts";
import { flushAttempts } from "~/lib/practice/history/attempt-upload.ts";
import { pullHistory } from "~/lib/practice/history/history-pull.ts";
import { computeTestResult } from "~/lib/practice/results.ts";
import { keepResult } from "~/lib/practice/sitting/submission.ts";
import { questionRowToStored } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { questionOf } from "../measure.ts";

const SUBJECTS = ["English Language", "Biology", "Physics", "Chemistry"];
const QUESTIONS = 45;

/** Runs in a page of the application. Submits this many mock examinations, one a day up to yesterday. */
export async function takeMocks(count: number) {
  for (let mock = count; mock > 0; mock--) {
    const subjects = SUBJECTS.map((name) => ({
      id: toSlug(name),
      name,
      questions: Array.from({ length: QUESTIONS }, (_, at) => answered(name, at)),
    }));
    const finishedAt = new Date(Date.now() - mock * 86_400_000);
    keepResult(computeTestResult("exam", 5400, subjects, finishedAt));
    await flushAttempts();
  }
  // These changes bypass the page's tracking, so the mark tells it to compare its whole storage with the archive.
  localStorage.setItem(MARK_KEY, JSON.stringify({ ...readMark(localStorage), unsaved: true }));
}

/**
 * Runs in a page after `takeMocks`. Downloads the examinations as on another computer, and returns the longest time for
 * which this stops the page, as a multiple of the time that it takes to parse and store them.
 */
export async function downloadMocks() {
  const { testHistory, pulledVersion, mistakeLedger, lastTestResult } = stored;
  const text = localStorage.getItem(testHistory.key) ?? "";
  for (const place of [testHistory, pulledVersion, mistakeLedger, lastTestResult]) place.remove();
  const startedAt = performance.now();
  localStorage.setItem(testHistory.key, JSON.stringify(JSON.parse(text)));
  const storedMs = performance.now() - startedAt;
  testHistory.remove();

  let longestMs = 0;
  let isOver = false;
  const download = pullHistory().finally(() => {
    isOver = true;
  });
  for (let last = performance.now(); !isOver; last = performance.now()) {
    await nextTask();
    longestMs = Math.max(longestMs, performance.now() - last);
  }
  if ((await download) === 0) throw new Error("Nothing has arrived.");
  return longestMs / storedMs;
}

function answered(subject: string, at: number) {
  const { options, ...question } = questionOf(at);
  const row = { ...question, subject, options: JSON.stringify(options), imageUrl: null, groupId: null };
  return { ...questionRowToStored(row as Parameters<typeof questionRowToStored>[0]), answer: at % 4 };
}
