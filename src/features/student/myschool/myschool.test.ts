import { findByRole, findByText, getByRole, getByText, queryByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { DAY_MS } from "#common/calendar-days.ts";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { dueLabel, markLabel } from "./homework.ts";

const page = document.body;
const press = async (name: string) => userEvent.click(await findByRole(page, "button", { name }));
const feed = { member: true, school: { name: "Udara" }, assignments: [{ id: 7, title: "Essay" }] };

beforeEach(() => {
  page.replaceChildren();
  vi.resetModules();
  saveSession("token", "refresh", undefined, { id: "ada" });
});

test.each([
  [0.5, "Due tomorrow", false],
  [1.5, "Due in 2 days", false],
  [-0.5, "Due today", false],
  [-1.4, "Due yesterday", true],
  [-2.5, "2 days late", true],
])("work that is due in %d days", (days, text, isLate) => {
  expect(dueLabel(new Date(days * DAY_MS).toISOString(), 0)).toEqual({ text, isLate });
});

test("a mark includes the possible points, if they are known", () => {
  const graded = { submission: { status: "graded", score: 14 } };
  expect([{ ...graded, points: 20 }, graded, { submission: { status: "graded" } }].map(markLabel)).toEqual([
    "Marked: 14 / 20",
    "Marked: 14",
    "Handed in",
  ]);
});

test("notices and notes are shown as they were typed", async () => {
  const typed = "# Resumption\n\n* bring **both** books\n* x < 5";
  const announcements = [{ title: "Term", body: typed }];
  const materials = [{ title: "Algebra", kind: "note", body: typed }];
  stored.schoolFeed.write({ ...feed, announcements, materials } as never);
  await import("./myschool.ts");
  const texts = [...page.querySelectorAll(".lines")].map(({ textContent }) => textContent);
  expect(texts).toEqual([typed, typed]);
});

test("an answer that could not be sent is filled in again at the next try", async () => {
  const answers: [number, object][] = [
    [409, { error: "Your teacher has closed this." }],
    [200, { late: true }],
  ];
  const calls = answerRequests(({ method }) => (method === "POST" && answers.shift()) || [200, feed]);
  await import("./myschool.ts");
  await press("Hand in");
  await userEvent.type(getByRole(page, "textbox"), " Roads {Escape}matter. ");
  await press("OK");
  expect(await findByText(page, /^Your teacher has closed this\.\s+Handing work in needs/)).toBeVisible();
  await press("OK");
  await press("Hand in");
  expect(getByRole(page, "textbox")).toHaveValue("Roads matter.");
  await press("OK");
  expect(await findByText(page, /after the deadline/)).toBeVisible();
  expect(calls.find(({ method }) => method === "POST")).toMatchObject({
    path: "/school-life/assignments/7/submit",
    body: { responseText: "Roads matter." },
  });
});

test("offline the page shows the stored school data, which goes once the server says that there is no school", async () => {
  stored.schoolFeed.write(feed as never);
  await import("./myschool.ts");
  expect(getByText(page, "Udara")).toBeVisible();
  answerRequests(() => [200, { member: false }]);
  page.replaceChildren();
  vi.resetModules();
  await import("./myschool.ts");
  expect(await findByText(page, "You're not linked to a school")).toBeVisible();
  expect(queryByText(page, "Essay")).toBeNull();
  expect(localStorage.getItem("vazuzevu_school_feed")).toBeNull();
});
