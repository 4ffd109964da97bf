import { findByRole, getByRole, getByText, queryByText, within } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { todayIso } from "#common/calendar-days.ts";
import { leaveStorageFree } from "#tests/data.ts";
import { loadTasks, manualTask, saveTasks } from "~/lib/plan/study-tasks.ts";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = (name: string | RegExp) => userEvent.click(getByRole(page, "button", { name }));
const today = todayIso();
const add = (title: string) =>
  userEvent.type(getByRole(page, "textbox", { name: "Add a task for this day" }), `${title}{Enter}`);

async function open() {
  stored.dailyTasksAddedOn.write(today);
  await import("./plan.ts");
}

beforeEach(() => {
  page.replaceChildren();
  vi.resetModules();
});

test("a task can be added, ticked, unticked and deleted, and others keep fields unknown to this page", async () => {
  saveTasks([{ ...manualTask("Revise", today, 1), priority: "high", reason: "Due", skillId: "a" }]);
  await open();
  await add("  ");
  await userEvent.selectOptions(getByRole(page, "combobox", { name: "Priority" }), "Low");
  await add(" <b>Read</b> ");
  expect(loadTasks()[1]).toEqual({
    id: expect.stringMatching(/^manual-\d+$/),
    title: "<b>Read</b>",
    priority: "low",
    dueDate: today,
    subject: null,
    completed: false,
    source: "manual",
  });

  const box = () => getByRole(page, "checkbox", { name: "Revise" });
  await userEvent.click(box());
  expect(getByText(page, "1/2 done today")).toBeVisible();
  expect(box()).toHaveFocus();
  expect(loadTasks()[0]).toMatchObject({ completed: true, completedAt: expect.any(Number), reason: "Due" });
  await press("Pending");
  expect(queryByText(page, "Revise")).toBeNull();
  await press("Completed");
  await userEvent.click(box());
  expect(loadTasks()[0]).toMatchObject({ completed: false, completedAt: null, skillId: "a" });
  expect(getByText(page, "No tasks for this day")).toBeVisible();
  await press("All");
  await press("Delete Revise");
  expect(loadTasks()).toHaveLength(1);
});

test("if the storage is full, the student is told, the text stays in its field and nothing looks completed", async () => {
  saveTasks([manualTask("Revise", today, 1)]);
  await open();
  leaveStorageFree(0);
  await add("Read the whole chapter");
  const told = await findByRole(page, "dialog");
  expect(told).toHaveTextContent("Could not save your plan. Free some space and try again.");
  await userEvent.click(within(told).getByRole("button", { name: "OK" }));
  expect(getByRole(page, "textbox")).toHaveValue("Read the whole chapter");
  await userEvent.click(getByRole(page, "checkbox", { name: "Revise" }));
  expect(getByRole(page, "checkbox", { name: "Revise" })).not.toBeChecked();
});

test("an urgent task of another day leads to that day, where new tasks then go", async () => {
  saveTasks([{ ...manualTask("Essay", "2026-01-02", 1), priority: "high" }]);
  await open();
  await press(/Essay/);
  expect(getByRole(page, "heading", { name: "Friday 2 Jan" })).toBeVisible();
  await add("Ink");
  expect(loadTasks()[1]?.dueDate).toBe("2026-01-02");
});

test("a subject's due cards link to their review", async () => {
  stored.userStats.write({ subjects: ["Biology", "Physics"] });
  vi.stubGlobal("vazuzevu", {
    db: { init: async () => {}, call: () => [] },
    query: { countDueFlashcards: async (subject: string) => (subject === "Physics" ? 3 : 0) },
  });
  await open();
  const link = await findByRole(page, "link", { name: /Physics/ });
  expect(link).toHaveAttribute(
    "href",
    expect.stringMatching(/flashcards\.html\?subject=Physics&deck=__due__$/),
  );
  expect(queryByText(page, "Biology")).toBeNull();
});
