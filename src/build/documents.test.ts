import { expect, test } from "vitest";
import { documentOf } from "./documents.ts";

const darkBy = (stored: string | null, theme: "stored" | "light" | undefined, prefersDark: boolean) => {
  localStorage.clear();
  if (stored !== null) localStorage.setItem("vazuzevu_theme", stored);
  window.matchMedia = () => ({ matches: prefersDark }) as MediaQueryList;
  document.documentElement.className = "";
  const [, script] = documentOf({ path: "a/b", title: "", theme }).match(/<script>(.*?)<\/script>/s) ?? [];
  new Function(script ?? "")();
  return document.documentElement.classList.contains("dark");
};

test.each([
  ["a chosen light holds on a computer that prefers dark", "light", undefined, false],
  ["without a choice the computer decides", null, undefined, true],
  ["an empty choice is one", "", undefined, false],
  ["where only a choice counts, none is light", null, "stored", false],
  ["where only a choice counts, dark is dark", "dark", "stored", true],
  ["some pages are always light", "dark", "light", false],
] as const)("%s", (_behaviour, stored, theme, isDark) => {
  expect(darkBy(stored, theme, true)).toBe(isDark);
});
