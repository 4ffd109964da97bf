import { expect, test, vi } from "vitest";
import { addDays, dayKeyOf, parseDay, todayIso } from "#common/calendar-days.ts";
import { stored } from "../storage/stored.ts";
import { getExamInfo } from "./exam-info.ts";
import { refreshPlan } from "./refresh-plan.ts";
import { loadByDay, type StudyRoutine } from "./schedule.ts";
import { loadTasks, type StudyTask, saveTasks } from "./study-tasks.ts";

const subjects = ["Biology", "Physics", "Music"];
const topics = Array.from({ length: 30 }, (_, place) => place + 1);
const FIRST_DAY = "2026-03-02";
const HOLIDAY = { from: "2026-03-12", to: "2026-03-22" };
const NEW_ROUTINE_FROM = "2026-03-30";
const EXAM = "2026-04-07";

const routineOn = (day: string): StudyRoutine =>
  day < NEW_ROUTINE_FROM
    ? { studyDays: ["mon", "tue", "wed", "thu", "fri"], dailyMinutes: 120 }
    : { studyDays: ["tue", "thu", "sat"], dailyMinutes: 60 };

test("over six weeks, the plan keeps to the routine and repeats nothing", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  stored.featureFlags.write({ learning_content_enabled: true });
  stored.userStats.write({ exams: ["JAMB"], examDate: EXAM, subjects });
  const getSkillUniverse = async (subject: string) =>
    topics.map((topic) => ({ skillId: `${subject}-${topic}`, topic: `${subject} ${topic}`, part: "" }));
  vi.stubGlobal("vazuzevu", { query: { getLearningEvents: async () => [], getSkillUniverse } });
  const due = subjects.map((subject, place) => ({ subject, due: 30 - 10 * place }));

  const change = (changed: StudyTask, fields: Partial<StudyTask>) =>
    saveTasks(loadTasks().map((task) => (task.id === changed.id ? { ...task, ...fields } : task)));

  for (let day = FIRST_DAY; day < addDays(FIRST_DAY, 42); day = addDays(day, 1)) {
    if (day >= HOLIDAY.from && day <= HOLIDAY.to) continue;
    const routine = routineOn(day);
    for (const hour of [7, 20]) {
      vi.setSystemTime(parseDay(day).getTime() + hour * 3_600_000);
      const open = async () => (await refreshPlan(subjects, due, getExamInfo(), routine)).tasks;
      const tasks = await open();
      expect(await open()).toEqual(tasks);

      // The student moved the others there, and cards and mocks have their day.
      const flexible = tasks.filter(({ kind, edited }) => kind === "practice" && !edited);
      for (const [planned, minutes] of loadByDay(flexible)) {
        expect(planned >= day && routine.studyDays.includes(dayKeyOf(planned))).toBe(true);
        expect(minutes).toBeLessThanOrEqual(routine.dailyMinutes);
      }
      const mocks = tasks.filter(({ kind, completed }) => kind === "exam" && !completed);
      expect(mocks.length).toBeLessThanOrEqual(day < addDays(EXAM, -2) ? 1 : 0);
    }
    // Of today's work, the student moves every third task to tomorrow, leaves every fourth and finishes the rest.
    const todays = loadTasks().filter(({ dueDate, completed }) => dueDate === todayIso() && !completed);
    for (const [place, task] of todays.entries()) {
      if (place % 3 === 2 && task.kind !== "exam") change(task, { dueDate: addDays(day, 1), edited: true });
      else if (place % 4 !== 3) change(task, { completed: true, completedAt: Date.now() });
    }
  }
  vi.useRealTimers();

  const finished = loadTasks().filter(({ completed }) => completed);
  const topicsFinished = finished.flatMap(({ skillId }) => skillId ?? []);
  expect(topicsFinished.length).toBeGreaterThan(20);
  expect(new Set(topicsFinished).size).toBe(topicsFinished.length);
  const reviewed = finished.filter(({ kind }) => kind === "flashcards").map(({ subject }) => subject);
  expect(new Set(reviewed).size).toBe(subjects.length);
});

test("who ticks every task gets equally many topics of each subject, however long its syllabus is", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  const lengths: Record<string, number> = { English: 28, Physics: 23, Music: 16 };
  const getSkillUniverse = async (subject: string) =>
    topics
      .slice(0, lengths[subject])
      .map((topic) => ({ skillId: `${subject}-${topic}`, topic: "", part: "" }));
  vi.stubGlobal("vazuzevu", { query: { getLearningEvents: async () => [], getSkillUniverse } });
  const routine = { studyDays: [], dailyMinutes: 60 };
  for (let day = FIRST_DAY; day < addDays(FIRST_DAY, 21); day = addDays(day, 1)) {
    vi.setSystemTime(parseDay(day));
    const { tasks } = await refreshPlan(Object.keys(lengths), [], null, routine);
    const done = { completed: true, completedAt: Date.now() };
    saveTasks(tasks.map((task) => (task.dueDate === day ? { ...task, ...done } : task)));
  }
  vi.useRealTimers();
  const studied = (subject: string) =>
    loadTasks().filter((task) => task.completed && task.subject === subject).length;
  const counts = Object.keys(lengths).map(studied);
  expect(counts.reduce((sum, count) => sum + count)).toBe(42);
  expect(Math.max(...counts) - Math.min(...counts)).toBeLessThanOrEqual(3);
});
