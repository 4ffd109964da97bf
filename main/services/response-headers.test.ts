import { expect, test } from "vitest";
import { API_ORIGIN } from "#common/settings.ts";
import type { RendererMode } from "./application.ts";
import { contentPolicy, responseHeaders } from "./response-headers.ts";

const rule = responseHeaders({ mode: "shipping", apiOrigin: API_ORIGIN });

test("our pages can read the API's responses, whatever CORS headers the server sends", () => {
  const headers = rule(`${API_ORIGIN}/api/profile`, [
    ["access-control-allow-origin", "https://www.vazuzevu.com"],
    ["Cross-Origin-Resource-Policy", "same-origin"],
    ["Content-Type", "application/json"],
  ]);
  const names = headers.map(([name]) => name.toLowerCase());
  expect(new Set(names).size).toBe(names.length);
  expect(Object.fromEntries(headers)).toMatchObject({
    "Content-Type": "application/json",
    "Access-Control-Allow-Origin": "app://renderer",
    "Cross-Origin-Resource-Policy": "cross-origin",
    "Access-Control-Allow-Headers": expect.stringContaining("If-None-Match"),
    "Access-Control-Expose-Headers": "ETag",
  });
  expect(names).not.toContain("content-security-policy");
});

test("a host whose name only starts like the API's gets no special headers", () => {
  const headers = rule(`${API_ORIGIN}.evil.example/`, [["Content-Security-Policy", "none"]]);
  expect(headers).toEqual([
    ["Content-Security-Policy", contentPolicy({ mode: "shipping", apiOrigin: API_ORIGIN })],
  ]);
});

test.each<[RendererMode, string, string]>([
  ["shipping", "'unsafe-inline'", "https://quotes.vazuzevu.com"],
  ["development", "'unsafe-eval'", "ws://127.0.0.1:5199"],
  ["legacy", "'unsafe-inline'", "https://quotes.vazuzevu.com"],
])("in the %s mode scripts end with %s and connections with %s", (mode, lastScript, lastConnection) => {
  const directives = contentPolicy({ mode, apiOrigin: API_ORIGIN }).split("; ");
  const last = (name: string) =>
    directives
      .find((directive) => directive.startsWith(name))
      ?.split(" ")
      .at(-1);
  expect([last("script-src"), last("connect-src")]).toEqual([lastScript, lastConnection]);
  expect(directives.at(-1)).toBe("form-action 'self';");
});
