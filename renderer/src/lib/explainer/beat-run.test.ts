import { afterEach, beforeEach, expect, test, vi } from "vitest";
import * as z from "zod/mini";
import { type ExplainerBeat, explainerBeat } from "#common/api/tutor.ts";
import { setVoicePrefs } from "../speech/voice-prefs.ts";
import { type Pace, runBeat } from "./beat-run.ts";
import { boardAt } from "./beats.ts";
import { EXPLAINER_PACE, TEACHING_PACE } from "./paces.ts";

let utterances: { onend: () => void; onerror: () => void }[];

beforeEach(() => {
  vi.useFakeTimers();
  setVoicePrefs({ useServerVoice: false });
  utterances = [];
  vi.stubGlobal("SpeechSynthesisUtterance", class {});
  vi.stubGlobal("speechSynthesis", {
    getVoices: () => [],
    cancel: () => {},
    speak: (utterance: (typeof utterances)[number]) => utterances.push(utterance),
  });
});
afterEach(() => void vi.useRealTimers());

const beat = (fields: Partial<ExplainerBeat>) => z.parse(explainerBeat, fields);
const words = (count: number) => "word ".repeat(count).trim();
const check = { question: "?", options: ["a", "b"], answer: 0, explain: "" };

function run(fields: Partial<ExplainerBeat>, isMuted: boolean, pace: Pace) {
  const heard = { onWord: vi.fn(), onTalking: vi.fn(), onOver: vi.fn() };
  return { ...heard, end: runBeat(beat(fields), isMuted, pace, heard) };
}

test.each<[string, Partial<ExplainerBeat>, Pace, number]>([
  ["ten words of a lesson", { say: words(10) }, TEACHING_PACE, 5100],
  ["a long line of a lesson", { say: words(40) }, TEACHING_PACE, 9000],
  ["a lesson's beat without words", {}, TEACHING_PACE, 2130],
  ["ten words of an explainer", { say: words(10) }, EXPLAINER_PACE, 3700],
  ["an explainer's beat without words", {}, EXPLAINER_PACE, 1700],
  ["a beat with a time of its own", { ms: 400 }, EXPLAINER_PACE, 400],
])("without a voice, %s stays for as long as it takes to read", (_case, fields, pace, ms) => {
  const { onOver } = run(fields, true, pace);
  vi.advanceTimersByTime(ms - 1);
  expect(onOver).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onOver).toHaveBeenCalledTimes(1);
});

test.each([TEACHING_PACE, EXPLAINER_PACE])(
  "what waits for the student never goes on by itself",
  async (pace) => {
    for (const waiting of [{ advance: "tap" }, { check }]) {
      const silent = run({ say: "Now you", ...waiting }, true, pace);
      const spoken = run({ say: "Now you", ...waiting }, false, pace);
      await vi.advanceTimersByTimeAsync(0);
      utterances.at(-1)?.onend();
      vi.advanceTimersByTime(60_000);
      expect([silent, spoken].flatMap(({ onOver }) => onOver.mock.calls)).toEqual([]);
    }
  },
);

test("a spoken beat ends with the speech and highlights its last word", async () => {
  const { onWord, onOver } = run({ say: "One two three" }, false, EXPLAINER_PACE);
  await vi.advanceTimersByTimeAsync(300);
  expect(onWord.mock.lastCall).toEqual([1]);
  utterances[0]?.onend();
  expect(onWord.mock.lastCall).toEqual([2]);
  expect(onOver).toHaveBeenCalledTimes(1);
  // The timeout was cancelled, too.
  vi.advanceTimersByTime(60_000);
  expect(onOver).toHaveBeenCalledTimes(1);
});

test("if speech fails, an explainer continues and a lesson waits", async () => {
  const runs = [];
  for (const pace of [EXPLAINER_PACE, TEACHING_PACE]) {
    runs.push(run({ say: "One" }, false, pace).onOver);
    await vi.advanceTimersByTimeAsync(0);
    utterances.at(-1)?.onerror();
    await vi.advanceTimersByTimeAsync(1000);
  }
  vi.advanceTimersByTime(60_000);
  expect(runs.map(({ mock }) => mock.calls.length > 0)).toEqual([true, false]);
});

test("speech that never ends delays an explainer only for a while, and a stopped beat has no effect", async () => {
  const { onOver } = run({ say: "One" }, false, EXPLAINER_PACE);
  vi.advanceTimersByTime(95 * 3 + 6000);
  expect(onOver).toHaveBeenCalledTimes(1);
  const left = run({ say: "Two" }, false, EXPLAINER_PACE);
  await vi.advanceTimersByTimeAsync(0);
  left.end();
  utterances.at(-1)?.onend();
  vi.advanceTimersByTime(60_000);
  expect(left.onOver).not.toHaveBeenCalled();
});

test("text that couldn't be spoken stays long enough to read", async () => {
  const failing = async (afterMs: number) => {
    const { onOver } = run({ say: words(10) }, false, EXPLAINER_PACE);
    await vi.advanceTimersByTimeAsync(afterMs);
    utterances.at(-1)?.onerror();
    const failedAt = Date.now();
    while (onOver.mock.calls.length === 0) vi.advanceTimersByTime(100);
    return Date.now() - failedAt;
  };
  expect([await failing(0), await failing(3500)]).toEqual([3700, 600]);
});

test("without speech, the presenter is animated until the last word", () => {
  const { onWord, onTalking, onOver } = run({ say: words(2) }, false, { ...EXPLAINER_PACE, say: null });
  expect(onTalking.mock.lastCall).toEqual([true]);
  vi.advanceTimersByTime(600);
  expect([onWord.mock.lastCall, onTalking.mock.lastCall]).toEqual([[1], [false]]);
  vi.advanceTimersByTime(700);
  expect(onOver).toHaveBeenCalledTimes(1);
});

test("the board shows everything since it was last cleared", () => {
  const item = (value: string) => ({ type: "text", value, emphasis: false });
  const beats = [
    beat({ canvas: [item("a")] }),
    beat({ canvas: [item("b")], clearCanvas: true }),
    beat({ canvas: [item("c")] }),
  ];
  const shown = (at: number) => boardAt(beats, at).map(({ value, isNew }) => value + (isNew ? "!" : ""));
  expect([shown(0), shown(1), shown(2)]).toEqual([["a!"], ["b!"], ["b", "c!"]]);
});
