import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { TRIAL_FLAG } from "#common/trial.ts";
import { answerRequests } from "#tests/server.ts";
import { events } from "../events.ts";
import { stored } from "../storage/stored.ts";
import { syncStore } from "../sync-store.ts";
import {
  followedBySync,
  onReconnectSync,
  runContentSync,
  startContentSyncOnce,
} from "./content-sync-runner.ts";

const log = vi.fn();
const state = () => syncStore.getState();

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("vazuzevu", { log, query: { listInstalledSubjects: async () => [] } });
  log.mockClear();
});
afterEach(async () => {
  // A successful run resets the number of failures.
  answerRequests(() => [200, { cursor: "1" }]);
  await runContentSync();
  vi.useRealTimers();
});

/** Returns the delays of the retries after a failed run, in seconds. */
async function retriesOf(status: number) {
  const startedAt = Date.now();
  const begun: number[] = [];
  answerRequests(() => {
    begun.push((Date.now() - startedAt) / 1000);
    return [status];
  });
  await runContentSync();
  await vi.advanceTimersByTimeAsync(3_600_000);
  return begun.slice(1);
}

test.each([
  [503, [30, 90, 210]],
  [429, [30, 90, 210]],
  [404, []],
])("after status %i the sync is retried after %j seconds", async (status, seconds) => {
  expect(await retriesOf(status)).toEqual(seconds);
  expect(state()).toMatchObject({ content: "failed", contentError: `HTTP ${status}` });
  expect(log).toHaveBeenCalledExactlyOnceWith("warn", "[content-sync]", `HTTP ${status}`);
});

test("a new connection restarts a failed sync and its retries", async () => {
  await retriesOf(503);
  const calls = answerRequests(() => [calls.length < 2 ? 503 : 200, { cursor: "1" }]);
  onReconnectSync();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(state()).toMatchObject({ content: "synced", contentError: null });
  onReconnectSync();
  expect(calls).toHaveLength(2);
});

test("offline, the sync neither runs nor fails, except in a trial, whose server is on this computer", async () => {
  const calls = answerRequests(() => [200, { cursor: "1" }]);
  const online = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  await runContentSync();
  expect(state().content).toBe("idle");
  stored.featureFlags.write({ [TRIAL_FLAG]: true });
  await Promise.all([runContentSync(), runContentSync()]);
  expect(calls).toHaveLength(1);
  online.mockRestore();
});

test("subjects installed one after the other share one sync, even if the last install fails", async () => {
  const calls = answerRequests(() => [200, { cursor: "1" }]);
  const pass = (ms: number) => new Promise((done) => setTimeout(done, ms));
  async function installAll() {
    for (const _subject of ["biology", "physics"]) {
      await followedBySync(pass(300));
      await pass(400);
    }
    await followedBySync(Promise.reject(new Error("disk full")));
  }
  installAll().catch(() => {});
  await vi.advanceTimersByTimeAsync(2300);
  expect(calls).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(200);
  await vi.waitFor(() => expect(calls).toHaveLength(1));
});

test("a sign-in syncs again, also during a sync, as this student may have other subjects", async () => {
  const calls = answerRequests(() => [200, { cursor: "1" }]);
  startContentSyncOnce();
  events.signedIn.send();
  await vi.waitFor(() => expect(calls).toHaveLength(2));
  await vi.waitFor(() => expect(state().content).toBe("synced"));
  events.signedIn.send();
  await vi.waitFor(() => expect(calls).toHaveLength(3));
});
