import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests, type Call } from "#tests/server.ts";
import { saveSession } from "../session/session.ts";
import { clearAudioCache } from "./audio-cache.ts";
import { fetchServerVoices, speak, stopSpeech } from "./speech.ts";
import { getVoicePrefs, setVoicePrefs } from "./voice-prefs.ts";

/** Everything that was played, in order: URLs of the server's sounds, and texts of the computer's voice. */
const heard: string[] = [];
let players: HTMLAudioElement[] = [];
let utterances: { text: string; onend: () => void; onerror: () => void }[] = [];
const report = { onEnd: vi.fn(), onError: vi.fn() };

beforeEach(() => {
  vi.spyOn(HTMLMediaElement.prototype, "pause").mockImplementation(() => {});
  stopSpeech();
  clearAudioCache();
  heard.length = 0;
  players = [];
  utterances = [];
  vi.clearAllMocks();
  saveSession("token");
  let sounds = 0;
  URL.createObjectURL = vi.fn(() => `blob:${++sounds}`);
  URL.revokeObjectURL = vi.fn();
  vi.spyOn(HTMLMediaElement.prototype, "play").mockImplementation(async function (this: HTMLAudioElement) {
    heard.push(this.src);
    players.push(this);
  });
  vi.stubGlobal(
    "SpeechSynthesisUtterance",
    class {
      constructor(readonly text: string) {}
    },
  );
  vi.stubGlobal("speechSynthesis", {
    getVoices: () => [],
    cancel: () => {},
    speak(utterance: (typeof utterances)[number]) {
      heard.push(utterance.text);
      utterances.push(utterance);
    },
  });
});

const sound = () => new Response("sound", { headers: { "content-type": "audio/wav" } });
const settled = () => new Promise((resolve) => setTimeout(resolve));
const bodies = (calls: Call[]) => calls.map(({ body }) => body);

test("repeated speech is cached for each voice", async () => {
  const calls = answerRequests(sound);
  speak(" Osmosis ", { feature: "notes", ...report });
  await settled();
  players[0]?.dispatchEvent(new Event("ended"));
  expect(report.onEnd).toHaveBeenCalledTimes(1);
  speak("Osmosis");
  await settled();
  setVoicePrefs({ voice: "ada" });
  speak("Osmosis");
  await settled();
  expect(heard).toEqual(["blob:1", "blob:1", "blob:2"]);
  expect(bodies(calls)).toEqual([
    { text: "Osmosis", feature: "notes" },
    { text: "Osmosis", feature: "unknown", voice: "ada" },
  ]);
});

test.each([
  ["signed out", () => localStorage.clear()],
  ["without a connection", () => {}],
  ["when the server refuses", () => void answerRequests(() => [503])],
  ["when the student wants it so", () => setVoicePrefs({ useServerVoice: false })],
  [
    "when the sound can't be played",
    () => {
      answerRequests(sound);
      vi.spyOn(HTMLMediaElement.prototype, "play").mockRejectedValue(new Error("NotSupportedError"));
    },
  ],
])("%s the computer's own voice speaks", async (_case, arrange) => {
  arrange();
  speak("Osmosis", report);
  await settled();
  expect(heard).toEqual(["Osmosis"]);
  utterances[0]?.onend();
  expect(report.onEnd).toHaveBeenCalledTimes(1);
});

test("without any voice the caller is told", async () => {
  vi.stubGlobal("speechSynthesis", undefined);
  speak("Osmosis", report);
  await settled();
  expect(report.onError).toHaveBeenCalledTimes(1);
});

test("a stopped speech makes no sound and no callbacks, but its audio is cached", async () => {
  const calls = answerRequests(sound);
  speak("Osmosis", report);
  stopSpeech();
  await settled();
  expect(heard).toEqual([]);
  speak("Osmosis", report);
  await settled();
  speak("Mitosis");
  expect(vi.mocked(HTMLMediaElement.prototype.pause).mock.contexts).toEqual([players[0]]);
  players[0]?.dispatchEvent(new Event("ended"));
  await settled();
  expect(heard).toEqual(["blob:1", "blob:2"]);
  expect(calls).toHaveLength(2);
  expect([report.onEnd, report.onError].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test("speaking an empty text ends at once and doesn't interrupt other speech", async () => {
  setVoicePrefs({ useServerVoice: false });
  speak("Osmosis", report);
  speak("  ", report);
  expect(report.onEnd).toHaveBeenCalledTimes(1);
  await settled();
  utterances[0]?.onend();
  expect(report.onEnd).toHaveBeenCalledTimes(2);
});

test("the cache keeps sixty sounds and drops the oldest", async () => {
  const calls = answerRequests(sound);
  for (let text = 0; text <= 60; text += 1) {
    speak(`${text}`);
    await settled();
  }
  expect(URL.revokeObjectURL).toHaveBeenCalledExactlyOnceWith("blob:1");
  speak("1");
  await settled();
  expect(calls).toHaveLength(61);
  speak("0");
  await settled();
  expect(calls).toHaveLength(62);
});

test("missing voices and preferences have defaults", async () => {
  expect(await fetchServerVoices()).toEqual({ voices: [], defaultVoice: null });
  answerRequests(() => [200, { voices: ["ada"] }]);
  expect(await fetchServerVoices()).toEqual({ voices: ["ada"], defaultVoice: null });
  localStorage.setItem("vazuzevu_voice_prefs", '{"voice":"ada"}');
  expect(getVoicePrefs()).toEqual({ useServerVoice: true, voice: "ada" });
});
