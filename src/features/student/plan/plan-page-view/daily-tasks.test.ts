import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { loadTasks, manualTask, saveTasks } from "~/lib/plan/study-tasks.ts";
import { addDailyTasks, dailyTasks, type Needs } from "./daily-tasks.ts";
import { weekAfter } from "./plan-week.ts";
import { planningSuggestion } from "./planning-suggestion.ts";

const now = new Date("2026-10-05T12:00:00.000Z");
const needs = (more: Partial<Needs>): Needs => ({ weak: [], exam: null, due: [], ...more });
const exam = (days: number) => ({ name: "JAMB", date: "", days });
const weak = ["Physics", "Biology", "Music"].map((name, at) => ({ name, pct: 40 + at }));

test("the two weakest subjects and the two with most cards become tasks", () => {
  const due = ["Music", "Biology", "Physics"].map((subject) => ({ subject, due: 7 }));
  const tasks = dailyTasks(needs({ weak, due }), now);
  expect(tasks.map(({ title, priority, dueDate }) => [title, priority, dueDate])).toEqual([
    ["Practice Physics (currently 40%)", "high", "2026-10-05"],
    ["Practice Biology (currently 41%)", "high", "2026-10-05"],
    ["Review Music flashcards (7 due)", "med", "2026-10-05"],
    ["Review Biology flashcards (7 due)", "med", "2026-10-05"],
  ]);
  expect(new Set(tasks.map(({ id }) => id)).size).toBe(4);
});

test.each([
  [15, undefined, "Your plan is looking healthy"],
  [14, "Revise for JAMB — 14 days left", "14 days until JAMB"],
  [1, "Revise for JAMB — 1 day left", "1 day until JAMB"],
  [0, "Revise for JAMB — 0 days left", "0 days until JAMB"],
  [-1, undefined, "Your plan is looking healthy"],
])("an exam in %i days", (days, title, headline) => {
  expect(dailyTasks(needs({ exam: exam(days) }), now)[0]?.title).toBe(title);
  expect(planningSuggestion(needs({ exam: exam(days) })).headline).toBe(headline);
});

test("the student's next day begins at local midnight", () => {
  const now = new Date("2026-10-05T23:30:00.000Z");
  expect(dailyTasks(needs({ weak }), now)[0]?.dueDate).toBe("2026-10-06");
  expect(weekAfter(0, now)[1]).toMatchObject({ key: "2026-10-06", date: 6 });
});

test("tasks are added once a day, to the current list", async () => {
  const add = () =>
    addDailyTasks(async () => {
      saveTasks([manualTask("Read", "2026-10-05", 1)]);
      return needs({ weak });
    });
  await add();
  expect(loadTasks().map(({ title }) => title)).toEqual(["Read", expect.any(String), expect.any(String)]);
  saveTasks([]);
  await add();
  expect(loadTasks()).toEqual([]);
});

test("if the storage has no room for the day's tasks, adding them is tried again", async () => {
  leaveStorageFree(100);
  await addDailyTasks(async () => needs({ weak }));
  localStorage.removeItem("filler");
  await addDailyTasks(async () => needs({ weak }));
  expect(loadTasks()).toHaveLength(2);
});

test("a week begins on Monday, and Sunday is its last day", () => {
  const sunday = new Date(2026, 9, 11, 12);
  const days = (weeks: number) => weekAfter(weeks, sunday).map(({ short, date }) => `${short}${date}`);
  expect(days(0)).toEqual(["MO5", "TU6", "WE7", "TH8", "FR9", "SA10", "SU11"]);
  expect(days(-1)[0]).toBe("MO28");
  expect(weekAfter(0, sunday)[6]?.key).toBe("2026-10-11");
});
