import { expect, test, vi } from "vitest";
import { addDays, parseDay } from "#common/calendar-days.ts";
import { buildPlanCandidates, type PlanCandidate, signatureOf } from "./plan-candidates.ts";
import type { StudyTask } from "./study-tasks.ts";
import { type PlanBasis, updatedPlan } from "./updated-plan.ts";

const monday = "2026-03-02";
const at = (day: string) => new Date(parseDay(day).getTime() + 9 * 3_600_000);
const study = (ref: string): PlanCandidate => ({
  kind: "study",
  subject: "Biology",
  ref,
  title: ref,
  priority: "med",
  weight: 1,
  reason: "",
});
/** A proposal of the plan, as it is stored. */
const task = (title: string, dueDate: string, more?: Partial<StudyTask>): StudyTask => ({
  id: title,
  title,
  subject: "Biology",
  priority: "med",
  dueDate,
  completed: false,
  source: "auto",
  signature: `study:biology:${title}`,
  estimatedMins: 30,
  ...more,
});
const jamb = (date: string, today = monday) => ({
  name: "JAMB",
  date,
  days: (parseDay(date).getTime() - parseDay(today).getTime()) / 86_400_000,
});
const mock = (date: string) => buildPlanCandidates([], new Map(), jamb(date), 0)[0] as PlanCandidate;

const plan = (tasks: StudyTask[], day: string, basis: Partial<PlanBasis> = {}) =>
  updatedPlan(
    tasks,
    {
      candidates: [],
      subjects: ["Biology"],
      exam: null,
      routine: { studyDays: ["mon", "wed", "fri"], dailyMinutes: 60 },
      isNewRoutine: false,
      ...basis,
    },
    at(day),
  ).tasks;
const days = (tasks: StudyTask[]) => Object.fromEntries(tasks.map(({ title, dueDate }) => [title, dueDate]));

test("after a holiday, the student's own tasks are due today, and the plan's are spread over the next study days", () => {
  const tasks = [
    task("a", "2026-02-16"),
    task("b", "2026-02-16"),
    task("no reason left", "2026-02-18"),
    task("planned", "2026-03-04"),
    task("written", "2026-02-17", { source: "manual" }),
    task("moved", "2026-02-18", { edited: true }),
    task("of a subject given up", "2026-03-04", { subject: "Music" }),
  ];
  const candidates = ["a", "b", "moved", "planned"].map(study);
  const planned = plan(tasks, monday, { candidates });
  expect(days(planned)).toEqual({
    written: monday,
    moved: monday,
    planned: "2026-03-04",
    a: "2026-03-04",
    b: "2026-03-06",
  });
  expect(plan(planned, monday, { candidates })).toEqual(planned);
});

test("if a revision is missed, its practice still follows two days after it", () => {
  const revise: PlanCandidate = { ...study("cells"), kind: "revise", title: "revise" };
  const drill: PlanCandidate = { ...revise, kind: "drill", title: "practise", offsetDays: 2 };
  const basis = { candidates: [revise, drill], routine: { studyDays: [], dailyMinutes: 60 } };
  const planned = plan([], monday, basis);
  expect(days(planned)).toEqual({ revise: monday, practise: "2026-03-04" });
  expect(days(plan(planned, "2026-03-04", basis))).toEqual({ revise: "2026-03-04", practise: "2026-03-06" });
  const [revision, practice] = planned as [StudyTask, StudyTask];
  const putOff = [{ ...revision, dueDate: "2026-03-06", edited: true }, practice];
  expect(days(plan(putOff, "2026-03-05", basis))).toEqual({ revise: "2026-03-06", practise: "2026-03-07" });
});

test("a topic isn't revised anew while its practice is waiting, and a reopened task isn't there twice", () => {
  const revise: PlanCandidate = { ...study("cells"), kind: "revise", title: "revise" };
  const waiting = task("practise", "2026-03-04", { signature: "drill:biology:cells" });
  const candidates = [revise, study("a")];
  expect(days(plan([waiting], monday, { candidates }))).toEqual({ practise: "2026-03-04", a: monday });
  const reopened = task("a", monday, { completedAt: null });
  expect(plan([reopened, task("a", "2026-03-06")], monday, { candidates: [study("a")] })).toHaveLength(1);
});

test("what doesn't fit into the routine is on the last study day only until there is room", () => {
  const basis = {
    candidates: ["a", "b", "c", "d", "e"].map(study),
    routine: { studyDays: ["mon" as const], dailyMinutes: 60 },
  };
  const planned = plan([], monday, basis);
  expect(days(planned)).toMatchObject({ d: "2026-03-09", e: "2026-03-09" });
  expect(plan(planned, monday, basis)).toEqual(planned);
  expect(days(plan(planned, "2026-03-04", basis))).toMatchObject({ d: "2026-03-09", e: "2026-03-16" });
});

test.each([
  ["a finished topic isn't proposed again on the same day", study("a"), 0, false],
  [
    "a finished topic that is needed again comes back the next day, even if it was moved",
    study("a"),
    1,
    true,
  ],
  ["there is no second mock in a week", mock("2026-03-30"), 6, false],
  ["after a week, there may be another mock", mock("2026-03-30"), 7, true],
])("%s", (_rule, candidate, later, isProposed) => {
  const done = task("done", "2026-03-20", {
    signature: signatureOf(candidate),
    kind: candidate.kind === "exam" ? "exam" : "practice",
    edited: true,
    completed: true,
    completedAt: at(monday).getTime(),
  });
  const basis = { candidates: [candidate], exam: jamb("2026-03-30") };
  expect(plan([done], addDays(monday, later), basis)).toHaveLength(isProposed ? 2 : 1);
});

test("there is one mock at a time, which counts the days to the exam even if both were moved", () => {
  const title = "JAMB in 12 days — sit a full mock";
  const moved = task(title, "2026-03-04", { kind: "exam", signature: "exam::2026-03-14", edited: true });
  const basis = { candidates: [mock("2026-03-21")], exam: jamb("2026-03-21") };
  const titles = (tasks: StudyTask[]) => plan(tasks, monday, basis).map((task) => task.title);
  expect(titles([moved])).toEqual(["JAMB in 19 days — sit a full mock"]);
  expect(titles([{ ...moved, title: "Mock with Musa" }])).toEqual(["Mock with Musa"]);
});

test("a mock gets a free study day before the exam, or else today", () => {
  const dayOfMock = (date: string) =>
    plan([task("a", monday)], monday, { candidates: [mock(date)], exam: jamb(date) }).at(-1)?.dueDate;
  expect(dayOfMock("2026-03-12")).toBe("2026-03-04");
  expect(dayOfMock("2026-03-06")).toBe(monday);
});

test("after an evening with the date ahead, all tasks return to their days", () => {
  const candidates = [study("a")];
  const tasks = [
    task("a", monday),
    task("written", "2026-03-06", { source: "manual" }),
    task("for the holidays", "2026-08-03", { source: "manual" }),
  ];
  const ahead = plan(tasks, "2026-06-01", { candidates });
  expect(days(ahead)).toMatchObject({ a: "2026-06-01", written: "2026-06-01" });
  expect(days(plan(ahead, monday, { candidates }))).toEqual(days(tasks));
});

test("while the clock is years behind, no day is changed, and there is work for today", () => {
  vi.stubGlobal("BUILT_AT", at("2026-01-01").getTime());
  const candidates = [study("a")];
  const tasks = [task("a", monday), task("written", monday, { source: "manual" })];
  const behind = plan(tasks, "2015-01-02", { candidates });
  expect(behind.map(({ dueDate }) => dueDate)).toEqual([monday, monday, "2015-01-02"]);
  const caughtUp = plan(behind, monday, { candidates });
  expect(caughtUp.map(({ title, dueDate }) => [title, dueDate])).toEqual([
    ["written", monday],
    ["a", monday],
  ]);
});
