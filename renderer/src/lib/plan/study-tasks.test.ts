import { expect, test } from "vitest";
import { isTooFull, loadByDay, type ScheduleItem, scheduleCandidates } from "./schedule.ts";
import {
  estimateMins,
  loadTasks,
  type StudyTask,
  saveTasks,
  sortDayTasks,
  tasksDueToday,
} from "./study-tasks.ts";
import { taskLink } from "./task-link.ts";

const task = (more: Partial<StudyTask> = {}): StudyTask => ({
  id: "1",
  title: "Read",
  subject: null,
  priority: "med",
  dueDate: "2026-03-02",
  completed: false,
  source: "manual",
  createdAt: 0,
  ...more,
});

test("tasks with the same id get unique ids, which then stay the same", () => {
  saveTasks([task({ completed: true }), task(), task({ id: "2" })]);
  saveTasks([...loadTasks(), task()]);
  expect(loadTasks().map(({ id, completed }) => [id, completed])).toEqual([
    ["1", true],
    ["1-2", false],
    ["2", false],
    ["1-3", false],
  ]);
});

test("open tasks come before completed ones, and important tasks before the rest", () => {
  const doneHigh = task({ priority: "high", completed: true });
  const low = task({ priority: "low" });
  const high = task({ priority: "high" });
  expect(sortDayTasks([doneHigh, low, high])).toEqual([high, low, doneHigh]);
});

test.each([
  ["its own estimate", { estimatedMins: 45, kind: "flashcards" }, 45],
  ["that of the work proposed", { estimatedMins: 0, kind: "practice", signature: "drill:physics:phy-3" }, 25],
  ["that of its kind", { kind: "flashcards" }, 10],
  ["twenty minutes", {}, 20],
] as const)("a task takes %s", (_source, fields, minutes) => {
  expect(estimateMins(task(fields))).toBe(minutes);
});

test("a task that was finished on an earlier day is no longer due on its own", () => {
  const doneOn = (day: number) => ({ completed: true, completedAt: new Date(2026, 2, day, 20).getTime() });
  const tasks = [task(), task({ id: "early", ...doneOn(1) }), task({ id: "done", ...doneOn(2) })];
  expect(tasksDueToday(tasks, new Date(2026, 2, 2, 21)).map(({ id }) => id)).toEqual(["1", "done"]);
});

test.each([
  ["the student wrote", {}, true],
  ["the student moved", { source: "auto", edited: true }, true],
  ["the plan proposes", { source: "auto" }, false],
] as const)("a day is too full with a task that %s: %j", (_who, more, isFull) => {
  const mock = task({ source: "auto", kind: "exam" });
  const routine = { studyDays: [], dailyMinutes: 120 };
  expect(isTooFull([mock, task(more)], "2026-03-02", routine)).toBe(isFull);
  expect(isTooFull([task(more)], "2026-03-02", routine)).toBe(false);
});

const inMaths = { subject: "Further Mathematics", kind: "practice" } as const;

test.each([
  [null, {}],
  ["/mock", { signature: "exam::2026-05-02", kind: "exam" }],
  ["/flashcards", { kind: "flashcards" }],
  ["/flashcards?subject=Further%20Mathematics", { ...inMaths, signature: "flashcards:further-maths:due" }],
  ["/test-setup?subject=Further%20Mathematics", inMaths],
  [
    "/test-setup?subject=Further%20Mathematics&skill=fm-2&topic=Algebra%20%E2%86%92%20Indices",
    { ...inMaths, skillId: "fm-2", title: "Practise Algebra → Indices: 20 questions" },
  ],
] as const)("a task opens %s", (link, fields) => {
  expect(taskLink(task(fields))).toBe(link);
});

const monday = "2026-03-02";
const everyDay = { studyDays: [], dailyMinutes: 120 };
const item = (key: string, minutes: number, more: Partial<ScheduleItem> = {}) => ({ key, minutes, ...more });
const datesOf = (...planned: Parameters<typeof scheduleCandidates>) =>
  Object.fromEntries(scheduleCandidates(...planned).dates);

test("new work fills a day up to the daily goal, counting what is planned there", () => {
  const load = loadByDay([task({ estimatedMins: 100 }), task({ estimatedMins: 90, completed: true })]);
  expect(datesOf([item("long", 25), item("short", 20)], everyDay, monday, load)).toEqual({
    long: "2026-03-03",
    short: monday,
  });
  expect(load.get(monday)).toBe(100);
});

test("work longer than the goal gets an empty day of its own", () => {
  const routine = { studyDays: [], dailyMinutes: 10 };
  expect(datesOf([item("a", 30), item("b", 30), item("c", 15)], routine, monday)).toEqual({
    a: "2026-03-02",
    b: "2026-03-03",
    c: "2026-03-04",
  });
});

test("only pinned work lands outside the study days", () => {
  const routine = { studyDays: ["wed" as const], dailyMinutes: 30 };
  const items = [item("exam", 120, { pinned: true }), item("a", 30), item("b", 30), item("c", 30)];
  const { dates, overflow } = scheduleCandidates(items, routine, monday);
  expect(Object.fromEntries(dates)).toEqual({
    exam: monday,
    a: "2026-03-04",
    b: "2026-03-11",
    c: "2026-03-11",
  });
  expect(overflow).toEqual(["c"]);
});

test("a task never starts before its earliest day, and one that doesn't fit goes on the last day", () => {
  const items = [item("drill", 25, { offsetDays: 2 }), item("far", 25, { offsetDays: 14 })];
  expect(datesOf(items, everyDay, monday)).toEqual({ drill: "2026-03-04", far: "2026-03-15" });
});
