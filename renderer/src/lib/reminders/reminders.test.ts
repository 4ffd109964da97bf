import { beforeEach, expect, test, vi } from "vitest";
import { question, result } from "#tests/data.ts";
import { clearSession, dropSession, markSetupComplete, saveSession } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import { saveNotifPref } from "./notification-prefs.ts";
import { runReminderCheck, startNotificationScheduler } from "./reminders.ts";

const notify = vi.fn(async (_shown: { title?: string; body?: string }) => true);
const countDueFlashcards = vi.fn(async () => 0);
const at = (day: number, time: string) => new Date(`2026-03-0${day}T${time}`);
const studiedAt = (...times: Date[]) =>
  stored.testHistory.write(times.map((time) => result(time.toISOString(), { Biology: [question("a", 0)] })));
const examOn = (examDate: string) =>
  stored.userStats.write({
    subjects: ["Biology"],
    examTracks: [{ examType: "JAMB", examDate, subjects: [] }],
  });
const lastShown = () => Object.values(notify.mock.lastCall?.[0] ?? {});

beforeEach(() => {
  notify.mockClear();
  countDueFlashcards.mockResolvedValue(0);
  vi.stubGlobal("vazuzevu", { notify, query: { countDueFlashcards } });
  examOn("2027-03-02");
  markSetupComplete();
});

test("each reminder has its hours, and comes once a day", async () => {
  countDueFlashcards.mockResolvedValue(3);
  const sent: [string, string[]][] = [];
  for (const time of ["08:59", "09:00", "17:59", "18:00", "19:59", "20:00", "23:59"]) {
    sent.push([time, await runReminderCheck(at(2, time))]);
  }
  expect(sent.filter(([, reminders]) => reminders.length > 0)).toEqual([
    ["09:00", ["daily_reminder"]],
    ["18:00", ["flashcard_review"]],
    ["20:00", ["streak_motivation"]],
  ]);
  expect(await runReminderCheck(at(3, "00:01"))).toEqual([]);
  expect(await runReminderCheck(at(3, "19:59"))).toEqual(["daily_reminder", "flashcard_review"]);
});

test("cards that fall due during the evening still cause a reminder", async () => {
  expect(await runReminderCheck(at(2, "20:30"))).not.toContain("flashcard_review");
  countDueFlashcards.mockResolvedValue(1);
  expect(await runReminderCheck(at(2, "20:35"))).toEqual(["flashcard_review"]);
  expect(lastShown()).toEqual([
    "Time for your flashcards",
    "1 card is waiting. A few minutes now saves an hour later.",
  ]);
});

test("a streak is at risk only while there was no test today", async () => {
  studiedAt(at(1, "21:00"), at(2, "08:00"));
  expect(await runReminderCheck(at(2, "21:00"))).toEqual([]);
  expect(await runReminderCheck(at(3, "21:00"))).toEqual(["streak_motivation"]);
  expect(lastShown()).toEqual(["Don't break your 2-day streak", "Ten questions is enough to keep it alive."]);
});

test.each([
  ["2026-04-02", undefined],
  ["2026-04-01", "30 days to JAMB"],
  ["2026-03-10", undefined],
  ["2026-03-09", "7 days to JAMB"],
  ["2026-03-03", "1 day to JAMB"],
  ["2026-03-02", undefined],
])("on 2 March the examination on %s is announced as: %s", async (examDate, title) => {
  examOn(examDate);
  saveNotifPref("daily_reminder", false);
  await runReminderCheck(at(2, "10:00"));
  expect(lastShown()[0]).toBe(title);
});

test("each exam is announced, not only the nearest, one with each check", async () => {
  const exams = { JAMB: "2026-03-16", WAEC: "2026-05-01", NECO: "2026-03-08" };
  const examTracks = Object.entries(exams).map(([examType, examDate]) => ({
    examType,
    examDate,
    subjects: [],
  }));
  stored.userStats.write({ examTracks });
  saveNotifPref("daily_reminder", false);
  for (const time of ["10:00", "10:05", "10:10", "10:15"]) await runReminderCheck(at(2, time));
  const titles = notify.mock.calls.map(([{ title }]) => title);
  expect(titles).toEqual(["6 days to NECO", "14 days to JAMB", "60 days to WAEC"]);
});

test("a likely exam that the student never chose isn't announced", async () => {
  stored.userStats.write({ subjects: ["Biology"] });
  expect(await runReminderCheck(new Date("2026-05-08T10:00:00"))).toEqual(["daily_reminder"]);
});

test("reminders that were switched off aren't shown, even if that happened during the check", async () => {
  examOn("2026-03-04");
  countDueFlashcards.mockImplementation(async () => {
    for (const name of ["exam_reminder", "streak_motivation", "flashcard_review"] as const)
      saveNotifPref(name, false);
    return 3;
  });
  saveNotifPref("daily_reminder", false);
  for (const time of ["19:00", "12:00", "21:00"]) expect(await runReminderCheck(at(2, time))).toEqual([]);
});

test("reminders continue after a session has expired, and end when the student signs out", async () => {
  saveSession("token", "refresh", 1, { id: "amara", name: "Amara" });
  dropSession();
  expect(await runReminderCheck(at(2, "10:00"))).toEqual(["daily_reminder"]);
  clearSession();
  expect(await runReminderCheck(at(3, "10:00"))).toEqual([]);
});

test("a computer that slept or was off for days reminds once when it is back", async () => {
  vi.useFakeTimers({ now: at(2, "12:00") });
  const passes = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000);
  startNotificationScheduler();
  const stop = startNotificationScheduler();
  await passes(60);
  expect(notify).toHaveBeenCalledTimes(1);

  vi.setSystemTime(at(3, "10:00"));
  await passes(60);
  expect(notify).toHaveBeenCalledTimes(2);

  stop();
  vi.setSystemTime(at(5, "10:00"));
  await passes(60);
  expect(notify).toHaveBeenCalledTimes(2);
  const stopAgain = startNotificationScheduler();
  await passes(60);
  expect(notify).toHaveBeenCalledTimes(3);
  stopAgain();
  vi.useRealTimers();
});
