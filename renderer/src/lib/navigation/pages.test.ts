import { expect, test } from "vitest";
import { pageAt, pages, pathTo } from "./pages.ts";

test("page parameters are encoded in the URL, and missing ones are left out", () => {
  expect(pathTo("flashcards", { subject: "Further Mathematics", deck: null })).toBe(
    "/flashcards?subject=Further%20Mathematics",
  );
  expect(pathTo("learn/v2/lesson", { id: "a&b", step: "" })).toBe("/learn/v2/lesson/?id=a%26b");
  expect(pathTo("home")).toBe("/");
  // @ts-expect-error: the page reads no such value
  pathTo("flashcards", { subjects: "Biology" });
  // @ts-expect-error: the page reads nothing from its address
  pathTo("plan", { subject: "Biology" });
});

test("every page is found at its own address", () => {
  const found = Object.values(pages).map(({ path }) => pageAt(path)?.name);
  expect(found).toEqual(Object.keys(pages));
});
