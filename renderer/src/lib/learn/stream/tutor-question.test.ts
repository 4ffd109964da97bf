import { expect, test } from "vitest";
import { smallStreamCard } from "#tests/small-stream-card.ts";
import { tutorPathFor } from "./tutor-question.ts";

test("a long card is never cut in the middle of a character", () => {
  const md = `${"a".repeat(599)}😀 and more`;
  const path = tutorPathFor(smallStreamCard("ice", { blocks: [{ b: "text", md }] }));
  const seed = new URL(path, "http://app").searchParams.get("seed");
  expect(seed).toBe(`Explain this more simply, with one more example: "About ice" ${"a".repeat(599)}`);
});
