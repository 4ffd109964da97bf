import "fake-indexeddb/auto";
import { expect, test, vi } from "vitest";
import type { LearnerEvent, LessonState } from "#common/learn/learner-records.ts";
import { groups } from "../main/contract.ts";
import { fakeApplication } from "../main/services/fake-application.ts";
import { registerStudentRecords } from "../main/services/records/student-records.ts";
import { emptyFolder } from "./empty-folder.ts";

const answer = (id: string) => ({ id, at: 1 }) as LearnerEvent;
const place = (step: number, updatedAt: number) => ({ docId: "cells", step, updatedAt }) as LessonState;

/** The learn area as a page opens it, for whoever is signed in. */
async function openPage({ call }: ReturnType<typeof fakeApplication>) {
  const { learning, saveLearning } = groups.records;
  vi.stubGlobal("vazuzevu", {
    records: {
      learning: (mark: unknown) => call(learning, mark),
      saveLearning: (mark: unknown, pieces: unknown) => call(saveLearning, mark, pieces),
    },
  });
  vi.resetModules();
  const store = await import("~/lib/learn-v2/records/store.ts");
  const recordsIn = async () => {
    const answers = await store.allEvents();
    return [answers.map(({ id }) => id), (await store.loadLessonState("cells"))?.step];
  };
  return { ...store, recordsIn };
}

test("answers and places in lessons rest with their student, and come back whatever became of the browser's", async () => {
  const main = fakeApplication(emptyFolder());
  registerStudentRecords(main.application, () => {});
  const enter = (student: string) => {
    const { mark } = main.callSync(groups.records.begin, null, []) as { mark: { student: string } };
    const nothing = { student: mark.student, revision: 1, isAll: true, keys: [] };
    main.callSync(groups.records.enter, student, nothing, "");
  };
  const copied = (count: number) =>
    vi.waitFor(() => {
      const { pieces } = main.callSync(groups.records.learning, null) as { pieces: unknown[] };
      expect(pieces).toHaveLength(count);
    }, 5000);

  enter("ada");
  let page = await openPage(main);
  await page.recordEvent(answer("of ada"));
  await page.saveLessonState(place(1, 1));
  await copied(2);
  // The page goes before the copy hears of these.
  await page.recordEvent(answer("late one of ada"));
  await page.saveLessonState(place(2, 2));

  enter("ben");
  page = await openPage(main);
  expect(await page.recordsIn()).toEqual([[], undefined]);
  await page.putDoc("cells", "lesson", "biology", 1, "", {});
  await page.recordEvent(answer("of ben"));
  await copied(1);

  enter("ada");
  page = await openPage(main);
  expect(await page.recordsIn()).toEqual([["late one of ada", "of ada"], 2]);
  expect(await page.localLessons()).toHaveLength(1);

  vi.stubGlobal("indexedDB", new IDBFactory());
  page = await openPage(main);
  expect(await page.recordsIn()).toEqual([["late one of ada", "of ada"], 2]);
});
