import { expect, test } from "vitest";
import { isInAppNavigation, isInsideRoot, isSafeExternalUrl } from "./url-safety.ts";

test("only harmless links are handed to the system", () => {
  const safe = ["https://help.vazuzevu.com/a", "http://example.org", "MAILTO:support@vazuzevu.com"];
  const unsafe = [
    "file:///C:/Windows/System32/calc.exe",
    "smb://host/share",
    "ms-settings:privacy",
    "search-ms:query=x",
    "javascript:alert(1)",
    "app://renderer/",
    "not a url",
    "",
    null,
    7,
    `https://example.org/${"a".repeat(4096)}`,
  ];
  expect(safe.filter(isSafeExternalUrl)).toEqual(safe);
  expect(unsafe.filter(isSafeExternalUrl)).toEqual([]);
});

test.each([
  ["shipping", "app://renderer/tests/", true],
  ["shipping", "app://other/", false],
  ["shipping", "https://example.org/", false],
  ["shipping", "file:///etc/hosts", false],
  ["development", "http://127.0.0.1:5199/tests", true],
  ["development", "http://127.0.0.1:5200/tests", false],
  ["legacy", "file:///application/src/index.html", true],
] as const)("in a %s run the window may show %s: %s", (mode, url, isAllowed) => {
  expect(isInAppNavigation(url, mode)).toBe(isAllowed);
});

test("a folder whose name starts like the allowed one is not inside it", () => {
  const candidates = ["/a/out", "/a/out/index.html", "/a/out-secret/key", "/a/other", "/a"];
  expect(candidates.filter((path) => isInsideRoot("/a/out", path))).toEqual(["/a/out", "/a/out/index.html"]);
});
