import { findByText, getByRole, getByText, queryByText } from "@testing-library/dom";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { progressIn } from "./subject-figures.ts";

beforeEach(() => {
  vi.resetModules();
  document.body.replaceChildren();
});

const answered = (name: string, total: number, correct: number) =>
  ({ id: name, timestamp: "", mode: "exam", timeTaken: 1, subjects: [{ name, total, correct }] }) as never;

test("a subject's progress comes from its lessons, or from its tests if it has none", () => {
  stored.testHistory.write([answered("Biology", 40, 30), answered("Economics", 40, 30)]);
  expect([progressIn("Biology"), progressIn("Economics"), progressIn("Physics")]).toEqual([0, 75, 0]);
  stored.playedLessons.write(["biology-cell-structure", "biology-cell-division", "biology-ecosystems"]);
  stored.playedLessonsOf("biology").write(["biology-cell-structure", "biology-natural-selection"]);
  expect(progressIn("Biology")).toBe(50);
  localStorage.setItem("completed_lessons", "[broken");
  expect(progressIn("Biology")).toBe(75);
});

test("the tutor offers what was practised first, and only sciences have practicals", async () => {
  stored.userStats.write({ subjects: ["Physics", "Government"] });
  stored.testHistory.write([answered("Physics", 10, 5), answered("Government", 10, 5)]);
  await import("./learn.ts");
  expect(getByText(document.body, "Stuck on Government?")).toBeVisible();
  const tools = (subject: string) => getByRole(document.body, "navigation", { name: `${subject} tools` });
  expect(queryByText(tools("Physics"), "Practicals")).toHaveAttribute(
    "href",
    expect.stringContaining("subject=Physics"),
  );
  expect(queryByText(tools("Government"), "Practicals")).toBeNull();
});

test("announcements never link to scripts, and feature flags are requested for this computer", async () => {
  vi.stubGlobal("vazuzevu", { getDeviceId: async () => "pc 1" });
  const announcements = [
    { type: "new_content", title: "<b>Salts</b>", linkUrl: "javascript:alert(1)" },
    { title: "Mock Saturday", emoji: "🗓️", linkUrl: "/mock-saturday" },
  ];
  const calls = answerRequests(({ path }) =>
    path.includes("flags") ? [200, { flags: { a: true } }] : [200, { announcements }],
  );
  await import("./learn.ts");
  const first = (await findByText(document.body, "<b>Salts</b>")).closest("article") as HTMLElement;
  expect(getByText(first, "NEW CONTENT")).toBeVisible();
  expect(first.querySelector("a")).toBeNull();
  expect(getByText(document.body, "Learn More →")).toHaveAttribute(
    "href",
    expect.stringMatching(/^https:.*mock-saturday$/),
  );
  await vi.waitFor(() => expect(stored.featureFlags.read()).toEqual({ a: true }));
  expect(calls.map(({ path }) => path)).toContain("/content/feature-flags?deviceId=pc%201");
});
