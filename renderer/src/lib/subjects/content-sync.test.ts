import { beforeEach, expect, test, vi } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { stored } from "../storage/stored.ts";
import { restartContentSync, syncUnifiedContent } from "./content-sync.ts";
import { CONTENT_TYPES } from "./content-types.ts";

const START = "1970-01-01T00:00:00.000Z";
const applyContentSyncPage = vi.fn(async (_batch: object) => ({}));
let installed: string[];

beforeEach(() => {
  installed = ["biology"];
  applyContentSyncPage.mockClear();
  vi.stubGlobal("vazuzevu", {
    query: { listInstalledSubjects: async () => installed },
    mutation: { applyContentSyncPage },
  });
});

const lesson = (id: string) => ({
  type: "lesson",
  id: `server-${id}`,
  payload: { lesson_id: id, title: id },
});
const card = (id: string, subjectSlug?: string) => ({
  type: "flashcard",
  id: `server-${id}`,
  subjectSlug,
  payload: { id, front: id },
});

/** Responds with these pages in order, and returns the cursor of each request. */
function send(...pages: object[]) {
  const calls = answerRequests(() => [200, { cursor: `after ${calls.length}`, ...pages[calls.length - 1] }]);
  return () => calls.map(({ url }) => new URL(url).searchParams.get("since"));
}
const lessons = () => stored.syncedLessons.read().map(({ id }) => id);

test("each item is stored by its type, and cards only if their subject is installed", async () => {
  const items = [
    lesson("osmosis"),
    card("cell", "biology"),
    card("atom", "physics"),
    card("nowhere"),
    { type: "hologram", id: "1", payload: {} },
    { type: "lesson", id: "2" },
    null,
  ];
  const deletions = [{ type: "syllabus_node", id: "bio-old", itemId: "server-old" }];
  send({ items, deletions });
  expect(await syncUnifiedContent()).toEqual({ ok: true, itemsSeen: 6, isCaughtUp: true });
  expect(lessons()).toEqual(["osmosis"]);
  expect(applyContentSyncPage).toHaveBeenCalledExactlyOnceWith({
    flashcards: [{ payload: { id: "cell", front: "cell" }, slug: "biology" }],
    syllabus: [],
    library: [],
    deletions: { flashcard: [], syllabus_node: ["bio-old"], library_item: [] },
  });
  expect(Object.keys(stored.contentItemIndex.read())).toEqual(["server-osmosis", "server-cell"]);
  expect(new Set(Object.values(stored.contentCursors.read()))).toEqual(new Set(["after 1"]));
});

test("without subjects, only general content is requested", async () => {
  installed = [];
  const calls = answerRequests(() => [200, { cursor: "1" }]);
  await syncUnifiedContent();
  installed = ["biology"];
  await syncUnifiedContent();
  const everywhere = "lesson,learning_unit,explainer,practical";
  expect(calls.map(({ url }) => new URL(url).searchParams.get("types"))).toEqual([
    everywhere,
    everywhere,
    "flashcard,syllabus_node,library_item",
  ]);
  expect(applyContentSyncPage).not.toHaveBeenCalled();
});

test("a damaged list is downloaded again completely, once", async () => {
  stored.olderContentCursor.write("years later");
  localStorage.setItem(stored.syncedLessons.key, '[{"id":"osm');
  const begins = send({ items: [lesson("osmosis")] });
  await syncUnifiedContent();
  expect(lessons()).toEqual(["osmosis"]);
  expect(begins()).toEqual([START, "years later"]);
  await syncUnifiedContent();
  expect(begins()).toEqual([START, "years later", "after 1", "after 2"]);
});

test("deleted items disappear with their references; updated items move to the end", async () => {
  const relationships = [
    { from: "server-a", to: "server-b", type: "notes" },
    { from: "server-b", to: "server-c", type: "notes" },
  ];
  send({ items: ["a", "b", "c"].map(lesson), relationships: [...relationships, ...relationships] });
  await syncUnifiedContent();
  expect(stored.contentRelationships.read()).toEqual(relationships);

  send({ items: [lesson("b")], deletions: [{ type: "lesson", id: "a", itemId: "server-a" }] });
  await syncUnifiedContent();
  expect(lessons()).toEqual(["c", "b"]);
  expect(stored.contentRelationships.read()).toEqual([relationships[1]]);
  expect(Object.keys(stored.contentItemIndex.read())).toEqual(["server-b", "server-c"]);
});

test("the newest 600 items of each type are kept, and half of them if the storage is full", async () => {
  const ids = Array.from({ length: 600 }, (_, place) => String(place));
  send({ items: ids.map(lesson), hasMore: true }, { items: [lesson("new")] });
  await syncUnifiedContent();
  expect(lessons()).toEqual([...ids.slice(1), "new"]);

  leaveStorageFree(10);
  send({ items: [{ ...lesson("long"), payload: { id: "long", title: "x".repeat(1000) } }] });
  await syncUnifiedContent();
  expect(lessons()).toEqual([...ids.slice(302), "new", "long"]);
});

const many = (count: number) => ({ items: Array.from({ length: count }, (_, place) => lesson(`${place}`)) });

test.each([
  ["a page that is not full is the last", many(499), 1],
  ["a full one is not", many(500), 2],
  ["unless it says so", { ...many(500), hasMore: false }, 1],
  ["a page that leads nowhere ends the run", { cursor: START, hasMore: true }, 1],
])("%s", async (_rule, first, requests) => {
  const asked = send(first, {});
  expect(await syncUnifiedContent()).toMatchObject({ ok: true });
  expect(asked()).toHaveLength(requests);
});

test("a sync of some types leaves the others to the next full sync", async () => {
  stored.olderContentCursor.write("after the first day");
  const since = send();
  await syncUnifiedContent({ kinds: CONTENT_TYPES.slice(0, 1) });
  await syncUnifiedContent();
  expect(since()).toEqual(["after the first day", "after 1", "after the first day"]);
});

test("after an install only the content of subjects is synced from the beginning, also if the connection breaks", async () => {
  send({ items: [lesson("osmosis")] });
  await syncUnifiedContent();
  restartContentSync();
  const calls = answerRequests(() =>
    calls.length < 3 ? [200, { cursor: `after ${calls.length}`, hasMore: calls.length === 2 }] : [503],
  );
  expect(await syncUnifiedContent()).toMatchObject({ ok: false });
  await syncUnifiedContent();
  const asked = calls.map(({ url }) => Object.fromEntries(new URL(url).searchParams));
  const types = "flashcard,syllabus_node,library_item";
  expect(asked.slice(1, 3)).toEqual([
    { types, since: START },
    { types, since: "after 2" },
  ]);
  expect(asked.at(-1)).toEqual({ types: "lesson,learning_unit,explainer,practical", since: "after 1" });
});

test("after fifty pages the rest waits for the next run", async () => {
  const asked = send(...Array.from({ length: 50 }, () => ({ hasMore: true })), {});
  expect(await syncUnifiedContent()).toMatchObject({ ok: true });
  expect(asked()).toHaveLength(50);
  await syncUnifiedContent();
  expect(asked().at(-1)).toBe("after 50");
});

test.each([
  ["HTTP 503", () => answerRequests(() => [503])],
  ["malformed /content/sync response", () => send({ cursor: 7 })],
  ["malformed /content/sync response", () => send({ items: null })],
  ["disk full", () => void applyContentSyncPage.mockRejectedValueOnce(new Error("disk full"))],
])("a page that failed (%s) comes again in the next run", async (error, fail) => {
  send({ items: [card("cell", "biology")] });
  fail();
  expect(await syncUnifiedContent()).toMatchObject({ ok: false, error });
  const asked = send({});
  await syncUnifiedContent();
  expect(asked()).toEqual([START]);
});

test("while a page is on its way one subject is removed, another installed: only that one gets its cards", async () => {
  const calls = answerRequests(() => {
    if (calls.length === 1) {
      installed = ["physics"];
      restartContentSync();
    }
    return [200, { cursor: "the end", items: [card("cell", "biology"), card("atom", "physics")] }];
  });
  await syncUnifiedContent();
  const applied = JSON.stringify(applyContentSyncPage.mock.calls);
  expect([applied.includes("physics"), applied.includes("biology")]).toEqual([true, false]);
  // Starts from the beginning, because content for the subject was skipped before it was installed.
  expect(calls.map(({ url }) => new URL(url).searchParams.get("since"))).toEqual([START, START]);
});
