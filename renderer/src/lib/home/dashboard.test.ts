import { expect, test, vi } from "vitest";
import { question, result } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { readUserStats } from "../account/user-stats.ts";
import type { StudyTask } from "../plan/study-tasks.ts";
import { markSetupComplete, saveSession } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import {
  computeStats,
  computeStreak,
  getGreeting,
  getStudyGoalHours,
  getTodaysTasks,
  saveStudyGoalHours,
} from "./dashboard-stats.ts";
import { getDownloadedSubjectSlugs } from "./downloaded-subjects.ts";
import { getExamAhead, getExamCountdown, saveExamCountdown } from "./exam-countdown.ts";
import { settleXp } from "./xp-ledger.ts";

const noon = new Date(2026, 4, 14, 12);
const daysAgo = (days: number, hour = 12) => ({
  timestamp: new Date(2026, 4, 14 - days, hour, 30).toISOString(),
});

test.each([
  ["a day without a test ends it", [0, 1, 3], 2],
  ["today may still be to come", [1, 2], 2],
  ["two days without a test end it", [2, 3], 0],
  ["nothing was ever done", [], 0],
])("the streak: %s", (_rule, days, streak) => {
  expect(
    computeStreak(
      days.map((day) => daysAgo(day, 23)),
      noon,
    ),
  ).toBe(streak);
});

test("the dashboard sums up the history, and has defaults for a student without a profile", () => {
  stored.testHistory.write([
    result(noon.toISOString(), { Biology: [question("a", 0), question("b", 0), question("c", 1)] }),
    result(noon.toISOString(), { Physics: [question("d", 0)] }),
  ]);
  expect(computeStats(noon)).toMatchObject({
    name: "Student",
    questionsSolved: 4,
    accuracy: 75,
    testsTaken: 2,
    streak: 1,
    studyGoalHours: 2,
  });
});

test("the daily goal chosen during onboarding holds until home sets one from half an hour to 12 hours", () => {
  stored.userStats.write({ dailyGoalHours: 3 });
  expect(getStudyGoalHours()).toBe(3);
  const saved = [20, 0.25].map((hours) => {
    saveStudyGoalHours(hours);
    return getStudyGoalHours();
  });
  expect(saved).toEqual([12, 0.5]);
});

test.each([
  [11, 59, "Good Morning, Ada"],
  [12, 0, "Good Afternoon, Ada"],
  [18, 0, "Good Evening, Ada"],
])("at %i:%i it is %s", (hour, minute, greeting) => {
  expect(getGreeting("Ada", new Date(2026, 4, 14, hour, minute))).toBe(greeting);
});

test.each([
  ["this year's WAEC until it begins", noon, "2026-05-15"],
  ["next year's from its first day", new Date(2026, 4, 15, 9), "2027-05-15"],
])("without an exam, home suggests %s", (_which, now, date) => {
  expect(getExamCountdown(now)).toMatchObject({ name: "WAEC SSCE", date, isSuggestion: true, all: [] });
});

test("a past exam stays in the list, but home no longer mentions it", () => {
  stored.userStats.write({ examTracks: [{ examType: "JAMB", examDate: "2026-05-02", subjects: [] }] });
  expect(getExamCountdown(noon)).toMatchObject({ name: "JAMB", daysLeft: 0, isSuggestion: false });
  expect(getExamAhead(noon)).toMatchObject({ name: "WAEC SSCE", isSuggestion: true });
  expect(getExamAhead(noon).all).toEqual([{ name: "JAMB", date: "2026-05-02", daysLeft: 0 }]);
  expect(getExamAhead(new Date(2026, 4, 2, 12))).toMatchObject({ name: "JAMB", isSuggestion: false });
});

test("home doesn't suggest a WAEC that the student has begun", () => {
  stored.userStats.write({ examTracks: [{ examType: "WAEC", examDate: "2026-05-05", subjects: [] }] });
  expect(getExamAhead(new Date(2026, 4, 6, 9))).toMatchObject({ date: "2027-05-15", isSuggestion: true });
});

test("saving one exam's date changes nothing else, neither here nor in the account", async () => {
  saveSession("token");
  markSetupComplete();
  vi.useFakeTimers({ now: new Date(2026, 3, 1), toFake: ["Date"] });
  const jamb = { examType: "JAMB", examDate: "2026-05-02", subjects: ["Physics"] };
  const newer = { ...jamb, examDate: "2026-05-09" };
  const profile = { department: "Art", subjects: ["Physics", "History"], dailyGoalHours: 3 };
  const calls = answerRequests(() => [200, { profile: { ...profile, examTracks: [newer] } }]);
  stored.userStats.write({
    examTracks: [jamb, { examType: "WAEC", subjects: [] }],
    department: "Science",
    subjects: ["Physics"],
    dailyGoalHours: 4,
    studyGoalHours: 1,
  });
  saveExamCountdown("WAEC", "2026-05-20");
  saveExamCountdown("NECO", "2026-06-20");
  expect(readUserStats()).toMatchObject({
    exams: ["JAMB", "WAEC", "NECO"],
    examDate: "2026-05-02",
    examTracks: [jamb, { examDate: "2026-05-20" }, { examType: "NECO", examDate: "2026-06-20" }],
  });
  const sent = () => calls.filter(({ method }) => method === "PUT").at(-1);
  await vi.waitFor(() => expect(sent()?.body).toMatchObject({ targetExams: ["NECO", "WAEC", "JAMB"] }));
  expect(sent()).toMatchObject({ path: "/profile", body: { ...profile, examDate: "2026-05-09" } });
  vi.useRealTimers();
});

test("today's tasks are those of the local day, done or not", () => {
  const due = (dueDate: string, completed = false) => ({ id: dueDate, dueDate, completed }) as StudyTask;
  stored.studyTasks.write([due("2026-05-13"), due("2026-05-14", true), due("2026-05-15")]);
  expect(getTodaysTasks(new Date(2026, 4, 14, 0, 30)).map(({ id }) => id)).toEqual(["2026-05-14"]);
});

test("only subjects on this computer are listed, the student's own first", () => {
  stored.userStats.write({ subjects: ["Mathematics", "English Language"] });
  expect(getDownloadedSubjectSlugs()).toEqual(["mathematics", "english-language"]);
  stored.contentVersions.write({ physics: {}, mathematics: {} });
  expect(getDownloadedSubjectSlugs()).toEqual(["mathematics", "physics"]);
});

test("a finished task earns XP once, more for a longer one", () => {
  const done = (id: string, estimatedMins?: number) => ({ id, estimatedMins, completed: true }) as StudyTask;
  expect(settleXp([])).toBe(0);
  expect(localStorage.getItem("vazuzevu_xp_ledger")).toBeNull();
  const tasks = [done("unknown"), done("short", 10), done("long", 60), done("odd", -1), done("17", 17)];
  expect(settleXp([...tasks, { ...done("open"), completed: false }])).toBe(7 + 5 + 20 + 7 + 6);
  expect(settleXp(tasks)).toBe(45);
  stored.xpLedger.write({ unknown: 7, damaged: "x" });
  expect(settleXp([done("unknown")])).toBe(7);
});
