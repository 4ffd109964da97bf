import { expect, test } from "vitest";
import { isNetworkError, sentenceOf } from "./failure.ts";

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

test("a missing network is told apart from a failure", () => {
  const messages = [
    "getaddrinfo EAI_AGAIN api",
    "read ECONNRESET",
    "Socket hang up",
    "spawn UNKNOWN",
    "EPERM: rename",
  ];
  expect(messages.map(isNetworkError)).toEqual([true, true, true, false, false]);
});
