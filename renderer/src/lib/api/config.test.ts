import { expect, test } from "vitest";
import type { Endpoint } from "#common/api/endpoint.ts";
import { ENDPOINTS, isUnauthenticatedEndpoint } from "./config.ts";
import config from "./config.ts?raw";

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

test("no path in the configuration repeats one from common/api", () => {
  const tables = import.meta.glob<Record<string, Record<string, Partial<Endpoint>>>>(
    "../../../../common/api/*.ts",
    { eager: true },
  );
  const paths = Object.values(tables).flatMap((exported) =>
    Object.values(exported).flatMap((rows) => Object.values(rows ?? {}).map((row) => row?.path)),
  );
  expect(paths).toContain(ENDPOINTS.LOGIN);
  expect(paths.filter((path) => path && config.includes(`"${path}"`))).toEqual([]);
});
