import { getAllByRole, getByLabelText, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import { sittingsAfter } from "./exam-track/sittings.ts";

const openPage = vi.hoisted(() => vi.fn());
vi.mock("../../core/open-page.ts", () => ({ openPage }));

const page = document.body;
const press = (name: string | RegExp) => userEvent.click(getByRole(page, "button", { name }));

const callBank = vi.fn();
beforeEach(() => {
  openPage.mockClear();
  callBank.mockReset();
  vi.stubGlobal("vazuzevu", { db: { init: async () => ({ ok: true }), call: callBank } });
  page.replaceChildren();
  vi.resetModules();
});

test("name and state are added to the student's stored data", async () => {
  stored.user.write({ id: "ada", email: "ada@example.com" });
  await import("./profile-complete/profile-complete.ts");
  await userEvent.type(getByLabelText(page, "First Name"), "Ada ");
  await userEvent.type(getByLabelText(page, "Last Name"), "Obi");
  await press("Complete Profile");
  expect(getByText(page, "Please select your state.")).toBeVisible();
  await press(/^State of Origin/);
  await userEvent.type(getByRole(page, "searchbox"), "RI");
  const dialog = getByRole(page, "dialog");
  expect(getAllByRole(dialog, "button").map(({ textContent }) => textContent)).toEqual([
    "Cross River",
    "Rivers",
    "",
  ]);
  await press("Rivers");
  await userEvent.click(getByRole(page, "checkbox"));
  await press("Complete Profile");
  expect(openPage).toHaveBeenCalledWith("educationStage");
  expect(stored.user.read()).toEqual({
    id: "ada",
    email: "ada@example.com",
    name: "Ada Obi",
    fullName: "Ada Obi",
    state: "Rivers",
  });
});

test("an available class is saved, any other leads to its waitlist", async () => {
  await import("./education-stage/education-stage.ts");
  await press(/^Primary School/);
  expect(openPage).toHaveBeenLastCalledWith("waitlist", { stage: "Primary School" });
  expect(stored.userStats.read()).toEqual({});
  await press(/^SS2/);
  await vi.waitFor(() =>
    expect(openPage).toHaveBeenLastCalledWith("setup", { stage: "SS2", examTrack: "no" }),
  );
  expect(stored.userStats.read()).toEqual({ educationStage: "SS2" });
  const fields = { gradeLevel: "SS2", examTrack: false, examTypes: [], examDate: null };
  expect(callBank).toHaveBeenCalledWith("saveStudentProfile", [fields]);
});

test.each([
  ["2026-10-05", ["Nov 2026", "Mar 2027", "May 2027"]],
  ["2026-12-23", ["Mar 2027", "May 2027", "Nov 2027"]],
  ["2027-03-20", ["May 2027", "Nov 2027", "Mar 2028"]],
])("on %s the upcoming sittings are offered, the earliest first", (today, months) => {
  expect(sittingsAfter(today).map(([month]) => month)).toEqual(months);
});

test("students can go on if the question bank can't be opened", async () => {
  vi.setSystemTime(new Date(2026, 9, 5));
  vi.stubGlobal("vazuzevu", { db: { init: async () => Promise.reject(new Error("damaged")) } });
  await import("./exam-track/exam-track.ts");
  await press("Continue");
  const query = { stage: "", examTrack: "yes", examType: "JAMB", examDate: "2026-11-15" };
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledWith("setup", query));
  vi.useRealTimers();
});
