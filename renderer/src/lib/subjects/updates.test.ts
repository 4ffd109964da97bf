import { expect, test, vi } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { stored } from "../storage/stored.ts";
import { tellThrough } from "../tell.ts";
import { useUiStore } from "../use-ui-store.ts";
import { checkContentUpdatesAtLaunch, pendingContentUpdates } from "./updates.ts";
import {
  addInstalledSubjectName,
  loadVersions,
  recordSubjectVersion,
  removeInstalledSubjectName,
} from "./versions.ts";

test("a subject has an update when the server's package is any other than the one installed", async () => {
  const offered = (slug: string, version: unknown, hasPackage = true) => ({ slug, version, hasPackage });
  const subjects = [
    offered("current", 3),
    offered("older", 4),
    offered("newer", 2),
    offered("bundled", 1),
    offered("unrecorded", 1),
    offered("nothing-to-download", 4, false),
    offered("no-version", null),
    offered("elsewhere", 4),
  ];
  const here = subjects.map(({ slug }) => slug).filter((slug) => slug !== "elsewhere");
  vi.stubGlobal("vazuzevu", { query: { listInstalledSubjects: async () => here } });
  answerRequests(() => [200, { subjects }]);
  for (const { slug } of subjects) {
    addInstalledSubjectName(slug);
    recordSubjectVersion(slug, { version: "3", source: slug === "bundled" ? "bundle" : "server" });
  }
  const { unrecorded: _, ...versions } = loadVersions();
  stored.contentVersions.write(versions);

  const stale = ["older", "newer", "bundled", "unrecorded"];
  expect(await checkContentUpdatesAtLaunch()).toEqual(stale);
  expect(pendingContentUpdates()).toEqual(stale);
  recordSubjectVersion("older", { version: "4", source: "server" });
  expect(pendingContentUpdates()).toEqual(stale.slice(1));
});

test("the student isn't told if only the list of updates or the folded sidebar has no room", async () => {
  const tellStudent = vi.fn();
  tellThrough(tellStudent);
  let version = 3;
  answerRequests(() => [200, { subjects: [{ slug: "biology", version, hasPackage: true }] }]);
  addInstalledSubjectName("biology");
  recordSubjectVersion("biology", { version: "3", source: "server" });
  await checkContentUpdatesAtLaunch();
  leaveStorageFree(0);
  version = 4;
  expect(await checkContentUpdatesAtLaunch()).toEqual(["biology"]);
  useUiStore.getState().setSidebarCollapsed(true);
  expect([pendingContentUpdates(), stored.sidebarCollapsed.read()]).toEqual([[], false]);
  expect(tellStudent).not.toHaveBeenCalled();
});

test("recording a new version keeps the subject's other data", () => {
  recordSubjectVersion("biology", { version: "1", source: "server" });
  expect(loadVersions().biology).toMatchObject({ questionCount: 0, flashcardCount: 0 });
  recordSubjectVersion("biology", { questionCount: 120 });
  recordSubjectVersion("biology", { version: "2" });
  expect(loadVersions().biology).toMatchObject({ version: "2", source: "server", questionCount: 120 });
});

test("the student's list of subjects changes without the rest of their record, or not at all", () => {
  stored.userStats.write({ name: "Ada", subjects: { Physics: {} } });
  addInstalledSubjectName("Physics");
  expect(addInstalledSubjectName("Biology")).toEqual(["Physics", "Biology"]);
  expect(removeInstalledSubjectName("Physics")).toEqual(["Biology"]);
  expect(stored.userStats.read()).toEqual({ name: "Ada", subjects: ["Biology"] });
  leaveStorageFree(0);
  expect(() => addInstalledSubjectName("Chemistry")).toThrow("cannot be stored");
});
