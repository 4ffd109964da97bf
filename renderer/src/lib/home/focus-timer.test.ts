import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { dailyGoal, focusTimer, sessionLength } from "./focus-timer.ts";

const timer = () => focusTimer.getState();
const passSeconds = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
/** The computer's clock moves on without a tick, as in a minimised window or while the page is closed. */
const skipSeconds = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

beforeEach(() => {
  vi.useFakeTimers({ now: new Date("2026-03-02T12:00:00Z") });
});
afterEach(() => {
  timer().pause();
  vi.useRealTimers();
});

test("a session runs to 00:00 and is counted by the tick after it", () => {
  timer().hydrate();
  timer().start(25);
  passSeconds(1500);
  expect(timer()).toMatchObject({ secondsLeft: 0, state: "FOCUS", todayMinutes: 25, todaySessions: 0 });
  passSeconds(1);
  expect(timer()).toMatchObject({ secondsLeft: 1500, state: "BREAK", running: false, todaySessions: 1 });
  expect(localStorage.getItem("vazuzevu_pomo")).toBeNull();
});

test("slow ticks of a minimised window lose no time", () => {
  timer().hydrate();
  timer().start(25);
  for (let minute = 0; minute < 10; minute++) {
    skipSeconds(59);
    passSeconds(1);
  }
  expect(timer()).toMatchObject({ secondsLeft: 900, todayMinutes: 10 });
});

test("sleep shortens a session, but doesn't count as study time", () => {
  timer().hydrate();
  timer().start(25);
  skipSeconds(599);
  passSeconds(1);
  expect(timer()).toMatchObject({ secondsLeft: 900, todayMinutes: 0 });
  skipSeconds(3600);
  passSeconds(5);
  expect(timer()).toMatchObject({ secondsLeft: 0, state: "PAUSED", todaySessions: 0 });
});

test("a session goes on if the computer corrects its clock by years", () => {
  timer().start(25);
  passSeconds(10);
  skipSeconds(5 * 365 * 86_400);
  passSeconds(2);
  expect(timer()).toMatchObject({ secondsLeft: 1488, state: "FOCUS" });
});

test.each([
  ["goes on, shorter by the time away", 90, { secondsLeft: 1400, state: "FOCUS", todayMinutes: 0 }],
  ["waits at 00:00 when it ran out meanwhile", 3000, { secondsLeft: 0, state: "PAUSED", running: false }],
])("after a restart a running session %s", (_what, away, expected) => {
  timer().start(25);
  passSeconds(10);
  skipSeconds(away);
  timer().hydrate();
  expect(timer()).toMatchObject(expected);
});

test("a paused session is still paused after a restart, with the same time left", () => {
  timer().start(25);
  passSeconds(10);
  timer().pause();
  skipSeconds(500);
  timer().hydrate();
  expect(timer()).toMatchObject({ secondsLeft: 1490, state: "PAUSED" });
  timer().resume();
  passSeconds(2);
  expect(timer().secondsLeft).toBe(1488);
});

test("today's minutes start again from 0 at midnight UTC", () => {
  vi.setSystemTime(new Date("2026-03-02T23:58:00Z"));
  timer().start(25);
  passSeconds(300);
  expect(timer().todayMinutes).toBe(3);
});

test.each([
  ["", 25],
  ["12.5", 12],
  ["180", 180],
  ["0", 0],
  ["181", 0],
  ["x", 0],
])("a typed length of %j gives %i minutes", (typed, minutes) => {
  expect(sessionLength(typed, 25)).toBe(minutes);
});

test("progress towards the daily goal ends at 100%, and the goal is at least half an hour", () => {
  expect(dailyGoal(30, 2)).toEqual({ minutes: 120, pct: 25 });
  expect(dailyGoal(45, 0.25)).toEqual({ minutes: 30, pct: 100 });
});
