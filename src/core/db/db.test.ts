import { expect, test, vi } from "vitest";
import { VizirEzoruvuz } from "./db.ts";

const PHYSICS = { questions: [{ id: "p1" }] };

/** Fakes the main process's database calls, with a return value for each method. */
function openBridge(
  answers: Record<string, unknown> = {},
  init = async (_options: unknown) => ({ ok: true }),
) {
  const calls: unknown[] = [];
  const call = (method: string, args: unknown[]) => {
    calls.push([method, ...args]);
    return method in answers ? answers[method] : [];
  };
  vi.stubGlobal("vazuzevu", { db: { init, call } });
  return calls;
}

test("missing arguments are sent as null, and only a reply with nothing but an error throws", () => {
  const calls = openBridge({
    getAvailableYears: { error: "DB not initialized" },
    verifyData: { error: "x", n: 1 },
  });
  const db = new VizirEzoruvuz();
  db.getPracticeQuestions("Biology");
  db.searchQuestions("Biology", "cell");
  db.getStudentProfile();
  expect(calls).toEqual([
    ["getPracticeQuestions", "Biology", null, null],
    ["searchQuestions", "Biology", "cell", null, null],
    ["getStudentProfile", null],
  ]);
  expect(() => db.getAvailableYears("Biology")).toThrow("DB not initialized");
  expect(db.verifyData()).toEqual({ error: "x", n: 1 });
});

test("a downloaded package stays in the storage until the question bank has accepted it", async () => {
  const waiting = () => Object.keys(localStorage).filter((key) => key.includes("pending_bundle"));
  localStorage.setItem(
    "vazuzevu_user_stats",
    JSON.stringify({ subjects: ["Further Math", "Physics", "Biology"] }),
  );
  localStorage.setItem("vazuzevu_pending_bundle_physics", JSON.stringify(PHYSICS));
  localStorage.setItem("vazuzevu_pending_bundle_further-math", JSON.stringify(PHYSICS));
  localStorage.setItem("vazuzevu_pending_bundle_biology", "{damaged");

  const refuse = vi.fn(async () => Promise.reject(new Error("disk full")));
  openBridge({}, refuse);
  const db = new VizirEzoruvuz();
  await expect(db.init()).rejects.toThrow("disk full");
  expect([db.isInitialized, waiting().length]).toEqual([false, 3]);

  // The bank is already open, so the main process ignores the pending packages.
  const accept = vi.fn(async () => ({ ok: true }));
  const calls = openBridge({ getInstalledSubjectSlugs: ["physics"] }, accept);
  await db.init();
  expect(accept).toHaveBeenCalledWith({
    subjects: ["Further Math", "Physics", "Biology"],
    pendingBundles: { "further-mathematics": PHYSICS, physics: PHYSICS },
  });
  expect(calls).toEqual([["getInstalledSubjectSlugs"], ["installBundle", "further-mathematics", PHYSICS]]);
  expect(waiting()).toEqual(["vazuzevu_pending_bundle_biology"]);
});
