import { expect, test } from "vitest";
import { isUnauthenticatedEndpoint } from "./config.ts";

test.each([
  ["/auth/login", true],
  ["/auth/login?from=app", true],
  ["/auth/otp/verify/again", true],
  ["/auth/logins", false],
  ["/auth/otp", false],
  ["/auth/me", false],
  ["/auth/logout", false],
])("%s is called without a session: %s", (path, isOpen) => {
  expect(isUnauthenticatedEndpoint(path)).toBe(isOpen);
});
