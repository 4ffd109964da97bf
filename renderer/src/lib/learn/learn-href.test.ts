import { expect, test } from "vitest";
import { learnHref, newHomeFor } from "./learn-href.ts";

test("addresses carry what the page needs, and nothing empty", () => {
  expect([
    learnHref.lesson("a b"),
    learnHref.lesson("cells", "goal"),
    learnHref.stream(),
    learnHref.notes("note"),
    learnHref.notes("practical"),
  ]).toEqual([
    "/learn/v2/lesson/?id=a%20b",
    "/learn/v2/lesson/?id=cells&step=goal",
    "/learn/v2/stream/",
    "/learn/v2/notes/",
    "/learn/v2/notes/?kind=practical",
  ]);
});

test.each([
  ["/practicals", learnHref.notes("practical")],
  ["/notes/x/", learnHref.notes()],
  ["/videos", learnHref.cover],
  ["/", learnHref.cover],
])("the older page %s is replaced by %s", (path, home) => {
  expect(newHomeFor(path)).toBe(home);
});
