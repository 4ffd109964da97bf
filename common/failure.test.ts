import { expect, test } from "vitest";
import { sentenceOf } from "./failure.ts";

const coded = (code: string) => Object.assign(new Error(`${code}: no space left on device, write`), { code });

test.each([
  ["our own errors are sentences", new Error("Please sign in again."), "Please sign in again."],
  [
    "a full disk has one",
    coded("ENOSPC"),
    "There is no room left on the disk. Free some space and try again.",
  ],
  ["the system's others are none", coded("EACCES"), "It failed."],
  ["nor are a parser's", new SyntaxError("Unterminated string in JSON at position 252"), "It failed."],
])("%s", (_case, failure, sentence) => {
  expect(sentenceOf(failure, "It failed.")).toBe(sentence);
});
