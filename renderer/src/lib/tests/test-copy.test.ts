import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { TestCopy } from "../../../../common/records.ts";
import { question, running } from "./examples.ts";
import { getTestHistory } from "./history.ts";
import { createPlayer } from "./player.ts";
import { sittingOf } from "./sitting.ts";
import {
  getActiveTestSession,
  saveActiveTestSession,
  type TestRun,
  type TestSession,
} from "./test-session.ts";

/** Keeps what it is told as the main process does, over every loss of local storage. */
const copies: TestCopy[] = [];

beforeEach(() => {
  vi.stubGlobal("vazuzevu", {
    runningTest: {
      begin: async (session: string) => void copies.push({ session, progress: null }),
      note: async (progress: string) => void Object.assign(copies.at(-1) ?? {}, { progress }),
      leftBehind: async () => copies,
    },
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  copies.length = 0;
});

function sit(session: TestSession) {
  saveActiveTestSession(session);
  return createPlayer(sittingOf(session, session.run as TestRun, Date.now()), () => {});
}

async function startAfterPowerCut(onDisk: TestSession | null) {
  localStorage.clear();
  if (onDisk) saveActiveTestSession(onDisk);
  await startAgain();
}

async function startAgain() {
  vi.resetModules();
  const { takeUpTestCopies } = await import("./test-copy.ts");
  await takeUpTestCopies();
}

const biology = running({ Biology: [question("a", null), question("b", null)] });
const physics = running({ Physics: [question("c", null)] }, { startedAt: "2026-10-05T09:00:00.000Z" });

test.each([
  ["kept an older state", biology],
  ["lost the test", null],
])("when local storage %s, the answers are there after a power cut", async (_loss, onDisk) => {
  const player = sit(biology);
  player.chooseOption(3);
  player.toggleFlag();
  player.moveQuestion(1);
  await startAfterPowerCut(onDisk);
  expect(getActiveTestSession()).toMatchObject({
    ...biology,
    progressState: { subIdx: 0, qIdx: 1 },
    run: {
      questions: {
        biology: [
          { id: "a", answer: 3, flagged: true },
          { id: "b", answer: null },
        ],
      },
    },
  });
});

test("a result that was lost right after its test is saved again, and its test is over", async () => {
  const player = sit(biology);
  player.chooseOption(0);
  player.submitTest();
  const history = getTestHistory();
  await startAfterPowerCut(biology);
  expect(getTestHistory()).toEqual(history);
  expect(getActiveTestSession()).toBeNull();
});

test("the result survives also when the next test has begun", async () => {
  copies.push({ session: "{", progress: null });
  sit(biology).submitTest();
  sit(physics).chooseOption(1);
  await startAfterPowerCut(null);
  expect(getTestHistory()).toHaveLength(1);
  expect(getActiveTestSession()?.run?.questions.physics).toMatchObject([{ answer: 1 }]);
});

test("a test that was replaced by a newer one does not come back", async () => {
  sit(biology).chooseOption(1);
  await startAfterPowerCut(physics);
  expect(getActiveTestSession()).toEqual(physics);
});

test("a result that has made way for a newer one stays away", async () => {
  vi.useFakeTimers({ now: Date.parse("2026-10-05T10:00") });
  sit(biology).submitTest();
  vi.setSystemTime(Date.parse("2026-10-05T11:00"));
  sit(physics).submitTest();
  vi.useRealTimers();
  const [latest] = getTestHistory();
  localStorage.clear();
  localStorage.setItem("test_history", JSON.stringify([latest]));
  await startAgain();
  expect(getTestHistory()).toEqual([latest]);
});
