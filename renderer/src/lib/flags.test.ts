import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "~/test-server.ts";

const allOn = { desktop_experience_enabled: true, circle_enabled: true, learn_v2_enabled: true };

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

test("the flags of the last good answer hold while the server cannot be reached", async () => {
  localStorage.setItem("vazuzevu_feature_flags", JSON.stringify(allOn));
  const { cachedFlags, refreshFlags } = await import("./flags.ts");
  const calls = answerRequests(() => [500]);
  expect(await Promise.all([refreshFlags(), refreshFlags()])).toEqual([allOn, allOn]);
  expect(calls).toHaveLength(1);
  expect(cachedFlags()).toEqual(allOn);
});

test("only the first flags of a new computer reload the window, and only once", async () => {
  const reload = vi.fn();
  const start = async (flags: object) => {
    vi.resetModules();
    answerRequests(() => [200, { flags }]);
    await (await import("./first-flags.ts")).refreshFlagsAtStart(reload);
  };
  await start(allOn);
  expect(reload).toHaveBeenCalledTimes(1);
  await start({ ...allOn, circle_enabled: false });
  localStorage.clear();
  await start(allOn);
  expect(reload).toHaveBeenCalledTimes(1);
});
