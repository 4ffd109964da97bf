/*
 * Tests the study plan page by importing it and then clicking its buttons. Each test writes the
 * stats first, because the page reads them while it loads, and then compares the pressed buttons,
 * the figures and the messages.
 */
import { getAllByRole, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = (name: string | RegExp) => userEvent.click(getByRole(page, "button", { name }));
/**
 * Returns the visible text, so Tuesday and Thursday both appear as "T", while `press` finds a day
 * by its full accessible name.
 */
const pressed = () => getAllByRole(page, "button", { pressed: true }).map(({ textContent }) => textContent);
const figures = () => getByText(page, "Per week").parentElement?.parentElement;

beforeEach(() => {
  page.replaceChildren();
  // Without this, the second import would return the cached module, and the emptied body would
  // stay empty.
  vi.resetModules();
});

test("a template sets the goal, another goal deselects the template, and saving keeps all other data", async () => {
  stored.userStats.write({ name: "Ada", subjects: ["Biology", "Physics"] });
  await import("./study-plan.ts");
  expect(pressed()).toEqual(["Balanced2h/day", "2h", "M", "T", "W", "T", "F"]);
  // Five days of 2h make 10h a week, and four such weeks make 40h.
  expect(figures()).toHaveTextContent("Per week10hPer month40hStudy days5");
  await press(/Intensive/);
  await press("3h");
  await press("Tuesday");
  await press("Sunday");
  // Setting a goal replaces only `goalHours`, so Intensive stays pressed.
  expect(pressed()).toEqual(["Intensive4h/day", "3h", "M", "W", "T", "F", "S"]);
  expect(getByText(page, "Sunday").nextSibling).toHaveTextContent("Biology");
  await press("Save Study Plan");
  expect(getByRole(page, "status")).toHaveTextContent("Study plan saved");
  expect(stored.userStats.read()).toEqual({
    name: "Ada",
    subjects: ["Biology", "Physics"],
    planTemplate: "intensive",
    studyGoalHours: 3,
    studyDays: ["mon", "wed", "thu", "fri", "sun"],
  });
});

test("a goal and a template of the renderer's pages are shown unchanged, and a full storage is reported", async () => {
  stored.userStats.write({ studyGoalHours: 1.1, planTemplate: "mine", studyDays: ["mon", "tue", "wed"] });
  await import("./study-plan.ts");
  expect(pressed()).toEqual(["M", "T", "W"]);
  expect(getByText(page, /^Steady progress/)).toBeVisible();
  // In floating point 3 * 1.1 is 3.3000000000000003, so this also covers the rounding.
  expect(figures()).toHaveTextContent("Per week3.3h");
  await press("Saturday");
  leaveStorageFree(0);
  await press("Save Study Plan");
  expect(getByRole(page, "status")).toHaveTextContent("Could not save your study plan.");
});
