import { toSlug } from "#common/slugs.ts";
import { readUserStats } from "~/lib/account/user-stats.ts";
import { buildSessionConfig } from "~/lib/practice/session-builders.ts";
import { buildSessionRun } from "~/lib/practice/sitting/open-test.ts";
import {
  currentQuestion,
  placeBeside,
  type Sitting,
  sittingOf,
  withOptionChosen,
} from "~/lib/practice/sitting/sitting.ts";
import { keepResult, resultOf } from "~/lib/practice/sitting/submission.ts";
import { isAnswerCorrect } from "~/lib/practice/stored-question.ts";
import { runContentSync } from "~/lib/subjects/content-sync-runner.ts";
import { installSubject } from "~/lib/subjects/install-jobs.ts";
import { playLessons } from "./lessons-played.ts";

/*
 * Runs in a page of the application. Installs the student's subjects, takes these tests and plays lessons with the
 * application's own code, so that all derived data exists, too.
 */

/** Tests to take. `rightOfTen` is the number of right answers out of ten. */
const TESTS: [daysAgo: number, subjects: string[], rightOfTen: number][] = [
  [13, ["Biology"], 4],
  [12, ["English Language"], 6],
  [10, ["Physics"], 3],
  [9, ["Chemistry"], 5],
  [7, ["English Language", "Biology", "Physics", "Chemistry"], 5],
  [4, ["Biology"], 6],
  [3, ["Physics"], 5],
  [2, ["English Language"], 8],
  [1, ["Chemistry"], 6],
  [0, ["Biology"], 8],
];

export async function study() {
  const { subjects } = readUserStats();
  for (const name of subjects as string[]) await installSubject(toSlug(name), name, "server");
  await runContentSync();
  for (const [daysAgo, names, rightOfTen] of TESTS) {
    const choices = names.map((name) => [name, { year: "Random", qs: "20", time: "20" }]);
    const session = buildSessionConfig("exam", "UTME", false, Object.fromEntries(choices));
    const finishedAt = new Date(Date.now() - daysAgo * 86_400_000 - 600_000);
    const sitting = sittingOf(session, await buildSessionRun(session), finishedAt.getTime());
    keepResult(resultOf(answered(sitting, rightOfTen), finishedAt));
  }
  await playLessons();
}

/** Answers every question but the last one; a third of the time is left. */
function answered(test: Sitting, rightOfTen: number) {
  let sitting = { ...test, remainingSeconds: test.durationSeconds / 3 };
  let asked = 0;
  for (let next = placeBeside(sitting, 1); next; next = placeBeside(sitting, 1)) {
    const question = currentQuestion(sitting);
    const isRight = (asked++ * 7) % 10 < rightOfTen;
    const option = question?.options.findIndex(
      (_, answer) => isAnswerCorrect({ ...question, answer }) === isRight,
    );
    sitting = { ...withOptionChosen(sitting, option ?? 0), position: next };
  }
  return sitting;
}
