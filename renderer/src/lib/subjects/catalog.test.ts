import { expect, test } from "vitest";
import { answerRequests, disconnect } from "#tests/server.ts";
import { cachedSubjectCatalog, loadSubjectCatalog, resolveName, resolveSlug } from "./catalog.ts";

const offer = (...subjects: unknown[]) => answerRequests(() => [200, { subjects }]);
const slugsOf = ({ subjects }: { subjects: { slug: string }[] }) => subjects.map(({ slug }) => slug);

test("if the server can't be reached, the cached catalog is used, or else a built-in list", async () => {
  expect(await loadSubjectCatalog()).toMatchObject({ source: "fallback", fetchedAt: null });
  expect(slugsOf(cachedSubjectCatalog())).toHaveLength(25);

  const calls = offer(
    { slug: "physics", sortOrder: 2 },
    { name: "No slug" },
    { slug: "biology", sortOrder: 1 },
  );
  const [fresh] = await Promise.all([loadSubjectCatalog(), loadSubjectCatalog()]);
  expect(calls).toHaveLength(1);
  expect([fresh.source, slugsOf(fresh)]).toEqual(["server", ["biology", "physics"]]);

  offer();
  expect(await loadSubjectCatalog()).toEqual({ ...fresh, source: "cache" });
  disconnect();
  expect(await loadSubjectCatalog()).toEqual({ ...fresh, source: "cache" });
});

test("an unchanged catalog isn't downloaded again, and counts as the server's answer", async () => {
  const calls = answerRequests(({ headers }) => {
    if (headers.get("if-none-match") === '"7"') return [304];
    return Response.json({ subjects: [{ slug: "biology" }] }, { headers: { etag: '"7"' } });
  });
  for (const visit of [1, 2, 3]) {
    expect([visit, (await loadSubjectCatalog()).source]).toEqual([visit, "server"]);
  }
  expect(calls.map(({ headers }) => headers.get("if-none-match"))).toEqual([null, '"7"', '"7"']);
  expect(slugsOf(cachedSubjectCatalog())).toEqual(["biology"]);
});

test("missing fields of a subject have defaults", async () => {
  offer(
    { slug: "physics", downloadable: "false", version: 7, leanFileSize: 1200, fileSize: 9000 },
    { slug: "art", name: "Fine Art", icon: "", fileSize: "abc" },
  );
  const { subjects } = await loadSubjectCatalog();
  expect(subjects).toEqual([
    expect.objectContaining({
      name: "physics",
      icon: "book",
      downloadable: true,
      version: "7",
      fileSize: 1200,
    }),
    expect.objectContaining({ name: "Fine Art", icon: "", version: null, fileSize: 0, hasPackage: false }),
  ]);
});

test("a subject is found by any of its names", async () => {
  offer(
    { slug: "english-language", name: "English Language", aliases: ["Use of English"] },
    { slug: "crs", name: "Christian Religious Studies", shortName: "CRS" },
  );
  const { subjects } = await loadSubjectCatalog();
  const named = [
    " English Language ",
    "crs",
    "USE OF  english",
    "Fine Arts",
    "Food/Nutrition",
    "Ridev Irizidizuv",
    " ",
  ];
  expect(named.map((name) => resolveSlug(name, subjects))).toEqual([
    "english-language",
    "crs",
    "english-language",
    "fine-arts",
    "food-nutrition",
    "lekki-headmaster",
    "",
  ]);
  expect(["crs", "music"].map((slug) => resolveName(slug, subjects))).toEqual([
    "Christian Religious Studies",
    "music",
  ]);
});
