import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { reloadPage } from "./navigation/load-page.ts";

const allOn = { desktop_experience_enabled: true, circle_enabled: true, learn_v2_enabled: true };

interface Start {
  known?: object;
  startedAgoMs?: number;
  path?: string;
  press?: string;
}

vi.mock("./navigation/load-page.ts", () => ({ reloadPage: vi.fn() }));

beforeEach(() => vi.resetModules());

test("newer screens need the master flag, and the card stream the newer lessons", async () => {
  const { gateAllows, surfaceFlag, syllabusLive } = await import("./flags.ts");
  expect(surfaceFlag("circle_enabled", allOn)).toBe(true);
  expect(surfaceFlag("circle_enabled", { ...allOn, circle_enabled: "true" })).toBe(false);
  expect(surfaceFlag("circle_enabled", { ...allOn, desktop_experience_enabled: false })).toBe(false);
  expect(surfaceFlag("stream_enabled", { ...allOn, stream_enabled: true, learn_v2_enabled: false })).toBe(
    false,
  );
  expect(syllabusLive({ topic_features_enabled: true, desktop_syllabus_v2: true })).toBe(true);
  const rule = { flag: "voice_v2_enabled", or: "learn_v2_enabled" } as const;
  expect(gateAllows(rule, allOn)).toBe(true);
  expect(gateAllows({ ...rule, also: "stream_enabled" }, allOn)).toBe(false);
});

test("the last flags stay in effect while the server can't be reached", async () => {
  localStorage.setItem("vazuzevu_feature_flags", JSON.stringify(allOn));
  const { cachedFlags, refreshFlags } = await import("./flags.ts");
  const calls = answerRequests(() => [500]);
  expect(await Promise.all([refreshFlags(), refreshFlags()])).toEqual([allOn, allOn]);
  expect(calls).toHaveLength(1);
  expect(cachedFlags()).toEqual(allOn);
});

test("the first flags of a new computer show with the next page, later ones with the next start", async () => {
  const { refreshFlags, sessionFlags } = await import("./flags.ts");
  const arrive = async (flags: object) => {
    answerRequests(() => [200, { flags }]);
    vi.setSystemTime(Date.now() + 60_000);
    await refreshFlags();
  };
  vi.useFakeTimers();
  expect(sessionFlags()).toEqual({});
  await arrive(allOn);
  expect(sessionFlags()).toEqual({});
  history.pushState(null, "", "/register");
  expect(sessionFlags()).toEqual(allOn);
  await arrive({ ...allOn, circle_enabled: false });
  history.pushState(null, "", "/");
  expect(sessionFlags()).toEqual(allOn);
  vi.useRealTimers();
});

test("a window is never reloaded twice for its flags, even if they are lost", async () => {
  vi.spyOn(performance, "now").mockReturnValue(2000);
  answerRequests(() => [200, { flags: allOn }]);
  for (const _start of [1, 2]) {
    localStorage.clear();
    vi.resetModules();
    await (await import("./flags.ts")).applyFirstFlags();
  }
  expect(reloadPage).toHaveBeenCalledTimes(1);
});

test.each([
  ["reload the window", allOn, {}, 1],
  ["don't if they change nothing", { ...allOn, desktop_experience_enabled: false }, {}, 0],
  ["don't if others were known", allOn, { known: { desktop_experience_enabled: false } }, 0],
  ["don't if the start was long ago", allOn, { startedAgoMs: 11_000 }, 0],
  ["don't during a test", allOn, { path: "/test-taking" }, 0],
  ["don't if the student has clicked something", allOn, { press: "pointerdown" }, 0],
  ["don't if the student has typed something", allOn, { press: "keydown" }, 0],
])("the first flags of a computer %s", async (_rule, arriving, now, reloads) => {
  const { known = {}, startedAgoMs = 2000, path = "/", press }: Start = now;
  localStorage.setItem("vazuzevu_feature_flags", JSON.stringify(known));
  history.replaceState(null, "", path);
  vi.spyOn(performance, "now").mockReturnValue(startedAgoMs);
  answerRequests(() => [200, { flags: arriving }]);
  const { applyFirstFlags } = await import("./flags.ts");
  const applied = applyFirstFlags();
  if (press) document.body.dispatchEvent(new Event(press, { bubbles: true }));
  await applied;
  expect(reloadPage).toHaveBeenCalledTimes(reloads);
});

test("flags are requested again when the connection returns", async () => {
  const { refreshFlags } = await import("./flags.ts");
  answerRequests(() => [500]);
  await refreshFlags();
  answerRequests(() => [200, { flags: allOn }]);
  expect(await refreshFlags()).toEqual(allOn);
});

test("signing in requests the flags with the same parameters as a start", async () => {
  const { refreshFlags } = await import("./flags.ts");
  const { events } = await import("./events.ts");
  const calls = answerRequests(() => [200, { flags: allOn }]);
  const stopListening = events.signedIn.on(refreshFlags);
  events.signedIn.send();
  await vi.waitFor(() => expect(calls.map(({ path }) => path)).toEqual(["/content/feature-flags"]));
  stopListening();
});
