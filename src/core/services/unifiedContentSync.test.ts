import { beforeEach, expect, test, vi } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { tellThrough } from "~/lib/tell.ts";
import { db } from "../db/db.ts";
import { getRelatedOfType, getRelatedResources } from "./contentRelationships.ts";
import { syncUnifiedContent } from "./unifiedContentSync.ts";

/** Biology's ids in the fake question bank, by table. */
let rows: Record<string, string[]>;
let deleted: string[][];
const applyContentSyncPage = vi.fn(async (_page: object) => ({}));

beforeEach(() => {
  rows = {};
  deleted = [];
  db.isInitialized = false;
  applyContentSyncPage.mockClear();
  const subjects = () => (Object.keys(rows).length > 0 ? ["biology"] : []);
  const bank: Record<string, (...args: never[]) => unknown> = {
    getInstalledSubjectSlugs: subjects,
    getContentIdsForSubject: (table: string) => rows[table] ?? [],
    getFlashcards: () => [{ id: "made for Ada" }],
  };
  vi.stubGlobal("vazuzevu", {
    db: {
      init: async () => ({ ok: true }),
      call: (method: string, args: never[]) =>
        method.startsWith("delete") ? void deleted.push(args[0] as never) : bank[method]?.(...args),
    },
    query: { listInstalledSubjects: async () => subjects() },
    mutation: { applyContentSyncPage },
  });
});

const lesson = (id: string, more = {}) => ({
  type: "lesson",
  id: `server-${id}`,
  payload: { lesson_id: id, title: id, ...more },
});

/** Fakes a server with these pages of changes and this manifest. */
function serve(pages: object[], types: object, manifest: object = {}) {
  let page = 0;
  return answerRequests(({ path }) =>
    path.startsWith("/content/manifest")
      ? [200, { success: true, hash: "1", types, ...manifest }]
      : [200, { cursor: `after ${page}`, ...pages[page++] }],
  );
}
const lessons = () => stored.syncedLessons.read().map(({ id }) => id);

test("content that the server no longer lists is removed after the last page of changes", async () => {
  rows = { flashcards: ["kept", "gone", "made for Ada"], library_content: ["quiz"], syllabus_content: ["a"] };
  const types = {
    lesson: { ids: ["osmosis"] },
    flashcard: { ids: ["kept"] },
    library_item: { ids: [], withheldIds: ["quiz"] },
    syllabus_node: { ids: [], truncated: true },
  };
  const more = { unit_id: "u1", duration_minutes: 12 };
  const pages = [{ items: [lesson("osmosis", more)], hasMore: true }, { items: [lesson("withdrawn")] }];
  const calls = serve(pages, types);
  localStorage.setItem("vazuzevu_token", "secret");

  expect(await syncUnifiedContent()).toEqual({
    ok: true,
    itemsSeen: 2,
    removed: { lesson: 1, flashcard: 1 },
  });
  expect(stored.syncedLessons.read()).toMatchObject([{ id: "osmosis", unitId: "u1", durationMinutes: 12 }]);
  expect(deleted).toEqual([["gone"]]);
  const asked = calls.map(({ url }) => new URL(url).searchParams.get("types"));
  expect(new Set(asked)).toEqual(
    new Set(["lesson,explainer,practical,flashcard,syllabus_node,library_item"]),
  );
  expect(calls.some(({ headers }) => headers.has("authorization"))).toBe(false);

  // Without this the manifest's hash is unchanged, so nothing would be compared.
  stored.catalogReconciledAt.remove();
  rows.flashcards?.push("newer");
  expect(await syncUnifiedContent()).toEqual({ ok: true, itemsSeen: 0 });
  expect(stored.catalogReconciledAt.read()).not.toBe("");
  expect(deleted).toHaveLength(1);
});

test.each([
  ["says that it failed", { success: false }],
  ["has a damaged list", { types: { lesson: { ids: null } } }],
  ["has no mark", { hash: undefined }],
])("a manifest that %s removes nothing", async (_fault, manifest) => {
  rows = { flashcards: ["kept"] };
  serve([{ items: [lesson("osmosis")] }], { lesson: { ids: [] }, flashcard: { ids: [] } }, manifest);
  expect(await syncUnifiedContent()).toEqual({ ok: true, itemsSeen: 1 });
  expect([lessons(), deleted, stored.catalogReconciledAt.read()]).toEqual([["osmosis"], [], ""]);
});

test("more deletions than the question bank accepts in one call are split", async () => {
  rows = { flashcards: Array.from({ length: 12_000 }, (_, id) => String(id)) };
  serve([], { flashcard: { ids: [] } });
  expect(await syncUnifiedContent()).toMatchObject({ removed: { flashcard: 12_000 } });
  expect(deleted.map(({ length }) => length)).toEqual([5000, 5000, 2000]);
});

test("nothing is removed while there are changes left to fetch", async () => {
  const pages = Array.from({ length: 51 }, () => ({ hasMore: true }));
  const calls = serve(pages, {});
  expect(await syncUnifiedContent()).toMatchObject({ ok: true });
  expect(calls.filter(({ path }) => path.startsWith("/content/manifest"))).toHaveLength(0);
});

test("content without room in the storage is only logged, as it can be downloaded again", async () => {
  const log = vi.spyOn(console, "warn").mockReturnValue();
  const show = vi.fn();
  tellThrough(show);
  leaveStorageFree(500);
  serve([{ items: [lesson("osmosis", { description: "x".repeat(2000) })] }], {});
  expect(await syncUnifiedContent()).toEqual({ ok: true, itemsSeen: 1 });
  expect(log).toHaveBeenCalledWith(expect.any(String), "vazuzevu_lessons_cache", expect.any(String));
  expect(show).not.toHaveBeenCalled();
});

test("related content is found in both directions, if it is on this computer", async () => {
  const note = { type: "explainer", id: "server-note", payload: { id: "note", title: "Osmosis" } };
  const relationships = [
    { from: "server-osmosis", to: "server-note", type: "notes" },
    { from: "server-note", to: "server-osmosis", type: "lesson" },
    { from: "server-osmosis", to: "elsewhere", type: "notes" },
  ];
  serve([{ items: [lesson("osmosis"), note], relationships }], {});
  await syncUnifiedContent();
  expect(getRelatedResources("osmosis")).toEqual([
    {
      localId: "note",
      relationshipType: "notes",
      contentType: "explainer",
      title: "Osmosis",
      subjectSlug: null,
    },
  ]);
  expect(getRelatedOfType("note", "lesson")).toMatchObject([{ localId: "osmosis", title: "osmosis" }]);
  expect([getRelatedOfType("note", "explainer"), getRelatedResources("unknown")]).toEqual([[], []]);
});
