import { findByRole, findByText, getByRole, getByText, queryByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { afterEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";

const teaching = { content: { kind: 1, headline: "Cells" }, skillIds: ["bio.cell.structure"] };
const myth = { id: "m", content: { kind: 9, isFact: true }, skillIds: ["bio.cell.structure"], difficulty: 1 };
const hotspot = { content: { kind: 12 } };

const page = document.body;
const user = userEvent.setup();
const press = async (name: string) => user.click(await findByRole(page, "button", { name }));

afterEach(() => {
  page.replaceChildren();
  vi.resetModules();
});

/** Opens a lesson with these items and returns the events that the question bank receives. */
async function play(items?: unknown[], init = async () => ({})) {
  const events: Record<string, unknown>[] = [];
  const call = (method: string, [given]: Record<string, unknown>[]) => {
    if (method === "saveLearningEvent" && given) events.push(given);
    return method === "getLearningEvents" ? events : null;
  };
  vi.stubGlobal("vazuzevu", { db: { init, call } });
  const lesson = { id: "cells", subject: "english-language", level: "SS1", title: "Cells", sortOrder: 0 };
  if (items) stored.syncedLessons.write([{ ...lesson, items }]);
  history.replaceState(null, "", "?id=cells");
  await import("./lesson.ts");
  return events;
}

test("a lesson skips unknown items, records the answers, and ends with score and mastery", async () => {
  const events = await play([hotspot, teaching, myth, hotspot]);
  // An ended session doesn't change whose answers these are.
  stored.endedSession.write({ why: "", id: "1", email: "ada@example.com" });
  await press("Let's Go");
  await press("Fact");
  await press("Continue");

  expect(await findByText(page, "100% · 1 / 1 correct")).toBeVisible();
  expect(await findByText(page, "14%")).toBeVisible();
  expect(events).toMatchObject([
    { itemId: "m", studentId: "ada@example.com", difficulty: 1, correct: true, chosenOptionId: "fact" },
  ]);
  const lists = [stored.playedLessons, stored.playedLessonsOf("english-language"), stored.completedLessons];
  expect(lists.map((list) => list.read())).toEqual([["cells"], ["cells"], ["cells"]]);
  expect(getByText(page, "Back to lessons")).toHaveAttribute(
    "href",
    expect.stringContaining("?subject=english-language"),
  );
});

test("a lesson can be played and finished without the question bank", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  await play([myth], async () => Promise.reject(new Error("locked")));
  await press("Myth");
  await press("Finish");
  expect(await findByText(page, "0% · 0 / 1 correct")).toBeVisible();
  await vi.waitFor(() => expect(queryByText(page, "Skill mastery")).toBeNull());
  expect(stored.playedLessons.read()).toEqual(["cells"]);
});

test("a double click continues by only one item", async () => {
  await play([teaching, myth, myth, teaching]);
  await press("Let's Go");
  await press("Fact");
  const button = getByRole(page, "button", { name: "Continue" });
  button.click();
  button.click();
  expect(await findByText(page, "3 / 4")).toBeVisible();
});

test.each([
  ["This lesson has no content yet.", []],
  ["We could not load this lesson. Please try again.", undefined],
])("a lesson that can't be played says so: %s", async (reason, items) => {
  vi.spyOn(console, "error").mockReturnValue();
  await play(items);
  expect(await findByText(page, reason)).toBeVisible();
  expect(getByRole(page, "link", { name: "Back to Learn" })).toBeVisible();
});
