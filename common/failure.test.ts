import { expect, test } from "vitest";
import { isNetworkError, sentenceOf } from "./failure.ts";

const coded = (code: string) => Object.assign(new Error(`${code}: no space left on device, write`), { code });

test.each([
  ["our own error", new Error("Please sign in again."), "Please sign in again."],
  ["a full disk", coded("ENOSPC"), "There is no room left on the disk. Free some space and try again."],
  ["another system error", coded("EACCES"), "It failed."],
  ["a parser's error", new SyntaxError("Unterminated string in JSON at position 252"), "It failed."],
])("%s gives the student a readable message", (_case, failure, sentence) => {
  expect(sentenceOf(failure, "It failed.")).toBe(sentence);
});

test("errors from a missing network are told apart from other errors", () => {
  const messages = [
    "getaddrinfo EAI_AGAIN api",
    "read ECONNRESET",
    "Socket hang up",
    "spawn UNKNOWN",
    "EPERM: rename",
  ];
  expect(messages.map(isNetworkError)).toEqual([true, true, true, false, false]);
});
