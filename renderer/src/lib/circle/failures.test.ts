import { expect, test } from "vitest";
import { ApiError } from "../api/client.ts";
import { errorCode, errorMessage } from "./failures.ts";

const body = { error: "This hub is closed.", code: "CLOSED" };

test.each([
  ["what the server refuses, in its own words", new ApiError(422, body), "This hub is closed."],
  ["nothing of a server in trouble", new ApiError(500, body), "Try again."],
  ["nothing of a refusal without words", new ApiError(400, { error: "" }), "Try again."],
  [
    "that there is no connection",
    new ApiError(0, null),
    "You're offline. Try again when you have a connection.",
  ],
  ["nothing of our own faults", new TypeError("x is undefined"), "Try again."],
])("a student is told %s", (_what, failure, sentence) => {
  expect(errorMessage(failure, "Try again.")).toBe(sentence);
});

test("only a server's refusal has a code", () => {
  expect([new ApiError(403, body), new ApiError(502, "<html>"), body].map(errorCode)).toEqual([
    "CLOSED",
    null,
    null,
  ]);
});
