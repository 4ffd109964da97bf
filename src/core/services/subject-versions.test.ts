import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { CatalogSubject } from "~/lib/subjects/catalog.ts";
import { isSubjectStale } from "~/lib/subjects/updates.ts";
import { dailyUpdateCount, rememberSubject } from "./subject-versions.ts";

test("newer packages are asked for once a day, and only for the student's own subjects", async () => {
  const calls = answerRequests(() => [200, { updates: [{ subject: "a", version: "2", hasUpdate: true }] }]);
  const noon = Date.UTC(2026, 9, 5, 12);
  expect(await dailyUpdateCount(noon)).toBe(0);
  expect(calls).toHaveLength(0);

  stored.userStats.write({ subjects: ["Biology", "Physics"] });
  stored.installedVersions.write({ biology: "1", physics: "local", music: "1" });
  expect([await dailyUpdateCount(noon), await dailyUpdateCount(noon + 86_399_999)]).toEqual([1, 0]);
  expect(new URL(calls[0]?.url ?? "").search).toBe("?subjects=biology%2Cphysics&versions=1%2Clocal");
  // The clock was days ahead and has been corrected.
  expect(await dailyUpdateCount(noon - 3 * 86_400_000)).toBe(1);
  answerRequests(() => [503]);
  expect(await dailyUpdateCount(noon + 86_400_000)).toBe(0);
});

test("after an update of the shipped bundle, the other pages offer no further update", () => {
  stored.contentVersions.write({ biology: { version: "bundled", source: "bundle", syllabusCount: 4 } });
  rememberSubject("biology", "Biology", "7", { questions: 2, flashcards: 1 });
  const { biology } = stored.contentVersions.read();
  expect(isSubjectStale(biology, { hasPackage: true, version: "7" } as CatalogSubject)).toBe(false);
  expect(biology).not.toHaveProperty("syllabusCount");
});
