import { expect, test, vi } from "vitest";
import type { LearnerEvent, LessonState } from "#common/learn/learner-records.ts";
import { startComputer } from "./shared-computer.ts";

const answer = (id: string) => ({ id, at: 1 }) as LearnerEvent;
const place = (step: number, updatedAt: number) => ({ docId: "cells", step, updatedAt }) as LessonState;

test("answers and places in lessons rest with their student, and come back whatever became of the browser's", async () => {
  const computer = await startComputer();
  const recordsIn = async () => {
    const { lessons } = computer.page;
    const answers = await lessons.allEvents();
    return [answers.map(({ id }) => id), (await lessons.loadLessonState("cells"))?.step];
  };
  await computer.signIn("ada");
  await computer.page.lessons.recordEvent(answer("of ada"));
  await computer.page.lessons.saveLessonState(place(1, 1));
  await computer.wait(2);
  // The page goes before these are archived.
  await computer.page.lessons.recordEvent(answer("late one of ada"));
  await computer.page.lessons.saveLessonState(place(2, 2));

  await computer.signIn("ben");
  expect(await recordsIn()).toEqual([[], undefined]);
  await computer.page.lessons.putDoc("cells", "lesson", "biology", 1, "", {});
  await computer.page.lessons.recordEvent(answer("of ben"));

  await computer.signIn("ada");
  const ofAda = [["late one of ada", "of ada"], 2];
  expect(await recordsIn()).toEqual(ofAda);
  expect(await computer.page.lessons.localLessons()).toHaveLength(1);

  vi.stubGlobal("indexedDB", new IDBFactory());
  await computer.load();
  expect(await recordsIn()).toEqual(ofAda);
});
