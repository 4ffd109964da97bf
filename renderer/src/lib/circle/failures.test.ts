import { expect, test } from "vitest";
import { ApiError } from "../api/client.ts";
import { errorCode, errorMessage } from "./failures.ts";

const body = { error: "This hub is closed.", code: "CLOSED" };

test.each([
  ["a refusal shows the server's message", new ApiError(422, body), "This hub is closed."],
  ["a server error shows the fallback", new ApiError(500, body), "Try again."],
  ["a refusal without a message shows the fallback", new ApiError(400, { error: "" }), "Try again."],
  [
    "a missing connection is explained",
    new ApiError(0, null),
    "You're offline. Try again when you have a connection.",
  ],
  ["an error in our code shows the fallback", new TypeError("x is undefined"), "Try again."],
])("%s", (_what, failure, sentence) => {
  expect(errorMessage(failure, "Try again.")).toBe(sentence);
});

test("only a server's refusal has a code", () => {
  expect([new ApiError(403, body), new ApiError(502, "<html>"), body].map(errorCode)).toEqual([
    "CLOSED",
    null,
    null,
  ]);
});
