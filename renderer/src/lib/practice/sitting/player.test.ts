import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { leaveStorageFree, question, running } from "#tests/data.ts";
import { examTime } from "../exam-time.ts";
import { getTestHistory } from "../history/history.ts";
import { listMistakes } from "../history/mistake-ledger.ts";
import {
  getActiveTestSession,
  saveActiveTestSession,
  type TestRun,
  type TestSession,
} from "../test-session.ts";
import { createPlayer, type Player } from "./player.ts";
import { runClock, saveChanges } from "./player-timers.ts";
import { sittingOf } from "./sitting.ts";

const open = vi.fn();
const undo: (() => void)[] = [];

function sit(changes: Partial<TestSession> = {}) {
  const session = running({ Biology: [question("a", null), question("b", null)] }, changes);
  saveActiveTestSession(session);
  const player = createPlayer(sittingOf(session, session.run as TestRun, Date.now()), open);
  undo.push(saveChanges(player));
  if (player.getState().phase === "running") undo.push(runClock(player));
  return player;
}
function startHall(player: Player) {
  player.startExam();
  undo.push(runClock(player));
}
const savedAnswers = () => getActiveTestSession()?.run?.questions.biology?.map(({ answer }) => answer);

beforeEach(() => void vi.useFakeTimers({ now: Date.parse("2026-10-05T08:00") }));
afterEach(() => {
  for (const stop of undo.splice(0)) stop();
  vi.useRealTimers();
  open.mockClear();
});

test("answers and position are saved after a short pause, and an idle test saves only its time", () => {
  const note = vi.fn(async (_progress: string) => {});
  vi.stubGlobal("vazuzevu", { runningTest: { begin: async () => {}, note } });
  const player = sit();
  player.chooseOption(1);
  player.moveQuestion(1);
  vi.advanceTimersByTime(200);
  player.chooseOption(3);
  vi.advanceTimersByTime(299);
  expect(savedAnswers()).toEqual([null, null]);
  vi.advanceTimersByTime(1);
  expect(savedAnswers()).toEqual([1, 3]);
  expect(getActiveTestSession()?.progressState).toEqual({ subIdx: 0, qIdx: 1 });
  const store = vi.spyOn(Storage.prototype, "setItem");
  vi.advanceTimersByTime(20_000);
  expect(store).not.toHaveBeenCalled();
  expect(JSON.parse(String(note.mock.lastCall))).toMatchObject({ remainingSeconds: 40 });
  window.dispatchEvent(new Event("beforeunload"));
  expect(getActiveTestSession()?.run?.remainingSeconds).toBe(40);
});

test.each([
  ["the student goes to another page", () => undo[0]?.()],
  ["the window is closed", () => window.dispatchEvent(new Event("beforeunload"))],
  [
    "the lid is closed",
    () => {
      vi.spyOn(document, "hidden", "get").mockReturnValue(true);
      document.dispatchEvent(new Event("visibilitychange"));
    },
  ],
])("the last answer is saved when %s right after it", (_end, leave) => {
  sit().chooseOption(2);
  leave();
  expect(savedAnswers()).toEqual([2, null]);
});

test.each([
  ["2031-01-01", null],
  ["2031-01-01", "deadline"],
  ["2026-10-05T20:00", "deadline"],
  ["2026-10-05T07:24", "deadline"],
  ["2009-01-01", "deadline"],
])("a computer that sets its clock to %s neither ends a test nor prolongs it (%s)", (day, deadline) => {
  const player = sit(deadline ? { cbt: "jamb" } : {});
  if (deadline) startHall(player);
  const correction = Date.parse(day) - Date.now();
  vi.stubGlobal("vazuzevu", { clock: { corrections: () => correction } });
  vi.setSystemTime(Date.parse(day));
  vi.advanceTimersByTime(10_000);
  expect(player.getState()).toMatchObject({ phase: "running", sitting: { remainingSeconds: 50 } });
  player.autosaveRun();
  const session = getActiveTestSession() as TestSession;
  expect(sittingOf(session, session.run as TestRun, examTime().getTime()).remainingSeconds).toBe(50);
});

test("the clock of a practice test stops while the computer sleeps, but that of an exam hall test doesn't", () => {
  const [practice, hall] = [sit(), sit({ cbt: "jamb" })];
  startHall(hall);
  const awake = performance.now.bind(performance);
  vi.spyOn(performance, "now").mockImplementation(() => awake() + 3_600_000);
  vi.setSystemTime(Date.now() + 3_600_000);
  vi.advanceTimersByTime(1000);
  expect(practice.getState()).toMatchObject({ phase: "running" });
  expect(hall.getState().phase).toBe("completed");
  vi.advanceTimersByTime(60_000);
  expect(practice.getState().phase).toBe("completed");
});

test("at zero the test is submitted, even while the student is asked to confirm", () => {
  const player = sit();
  player.chooseOption(0);
  player.requestSubmit();
  vi.advanceTimersByTime(60_000);
  expect(open).toHaveBeenCalledExactlyOnceWith("/review?result=last");
  expect(getTestHistory()).toMatchObject([{ timeTaken: 60, subjects: [{ correct: 1, unanswered: 1 }] }]);
  expect(listMistakes().map(({ question }) => question.id)).toEqual(["b"]);
  player.submitTest();
  window.dispatchEvent(new Event("beforeunload"));
  expect(getActiveTestSession()).toBeNull();
  expect(getTestHistory()).toHaveLength(1);
});

test("if the result can't be saved, the test goes on until the student has freed some space", () => {
  const player = sit();
  leaveStorageFree(0);
  player.chooseOption(0);
  player.requestSubmit();
  player.submitTest();
  expect(player.getState()).toMatchObject({
    phase: "confirming",
    submissionError: expect.stringContaining("full"),
  });
  leaveStorageFree(100_000);
  vi.advanceTimersByTime(70_000);
  expect(player.getState()).toMatchObject({ phase: "confirming", sitting: { remainingSeconds: 0 } });
  player.submitTest();
  expect(open).toHaveBeenCalledOnce();
  expect(getTestHistory()).toMatchObject([{ subjects: [{ correct: 1 }] }]);
});

test("the student is told while answers cannot be saved", () => {
  const player = sit();
  player.toggleFlag();
  vi.advanceTimersByTime(300);
  leaveStorageFree(0);
  // Use up one character more: "false" is longer than "true".
  player.toggleFlag();
  vi.advanceTimersByTime(300);
  expect(player.getState().isUnsaved).toBe(true);
  leaveStorageFree(1000);
  vi.advanceTimersByTime(5000);
  expect(player.getState().isUnsaved).toBe(false);
});

test("the deadline of an exam hall test is fixed when the student starts", () => {
  const player = sit({ cbt: "jamb" });
  expect(player.getState().phase).toBe("instructions");
  vi.advanceTimersByTime(1000);
  player.startExam();
  expect(player.getState().phase).toBe("running");
  expect(getActiveTestSession()?.run?.endsAt).toBe(Date.now() + 60_000);
});
