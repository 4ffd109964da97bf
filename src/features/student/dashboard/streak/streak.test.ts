/*
 * Opens the streak page by importing its module and checks the week's bubbles and the message
 * after sharing. The module draws while it loads, so each test needs a fresh copy.
 */
import { findByText, getAllByRole, getByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";

const page = document.body;

/**
 * The page reads the date during the import, so the clock is faked only that long. Month 9 is
 * October.
 */
async function openOn(day: number) {
  vi.setSystemTime(new Date(2026, 9, day, 12));
  await import("./streak.ts");
  vi.useRealTimers();
}

beforeEach(() => {
  page.replaceChildren();
  vi.resetModules();
  // Reports a wish for reduced motion, which keeps the confetti from starting.
  vi.stubGlobal("matchMedia", () => ({ matches: true }));
});

test.each([
  ["Monday", 5, 0],
  ["Sunday", 11, 6],
])("on a %s the days before it are done", async (today, day, done) => {
  await openOn(day);
  const names = getAllByRole(page, "listitem").map(({ ariaLabel }) => ariaLabel);
  expect(names.filter((name) => name?.endsWith("done"))).toHaveLength(done);
  expect(names[done]).toBe(`${today}, today`);
});

test.each([
  ["Copied to clipboard!", async () => true],
  ["Couldn't copy — try again.", () => Promise.reject(new Error("no clipboard"))],
])("says %j only if it is true", async (words, clipboardWriteText) => {
  vi.stubGlobal("vazuzevu", { clipboardWriteText });
  await openOn(5);
  await userEvent.click(getByRole(page, "button", { name: "Share Achievement" }));
  expect(await findByText(page, words)).toBeVisible();
});
