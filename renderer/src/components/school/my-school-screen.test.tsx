import { screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests, disconnect } from "#tests/server.ts";
import { Toaster } from "~/components/toaster.tsx";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { MySchoolScreen } from "./my-school-screen.tsx";

const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

const feed = {
  member: true,
  school: { name: "Udara Grove" },
  announcements: [{ id: 1, title: "Water", body: "Bring **two** bottles <img src=x>" }],
  assignments: [
    { id: "a", title: "Titration", due_at: inHours(-24), points: 20 },
    {
      id: "b",
      title: "Moments",
      due_at: inHours(-50),
      points: 10,
      submission: { submitted_at: inHours(-60), score: 8, feedback: "Label the pivot." },
    },
    {
      id: "c",
      title: "Food web",
      submission: { submitted_at: null, score: null, feedback: "Turn the arrows." },
    },
  ],
  exams: [{ id: "e", title: "Rehearsal", subjects: [{ name: "Biology", count: 40 }, "Physics"] }],
};

beforeEach(() => saveSession("token", "refresh", undefined, { id: "ada" }));

const open = () =>
  renderPage(
    <>
      <MySchoolScreen />
      <Toaster />
    </>,
  );
const tab = (name: RegExp) => userEvent.click(screen.getByRole("tab", { name }));

test("a student sees the school's notices and their own marked assignments", async () => {
  answerRequests(() => [200, feed]);
  open();
  expect(await screen.findByRole("heading", { name: "Udara Grove" })).toBeVisible();
  // Markup in a teacher's text is shown as text.
  expect(screen.getByText(/bottles <img src=x>/)).toBeVisible();

  await tab(/Assignments 2/);
  const [late, done, returned] = within(screen.getByRole("tabpanel")).getAllByRole("listitem");
  expect(late).toHaveTextContent(/Titration Overdue.*1 day overdue.*20 points/);
  expect(done).toHaveTextContent(/Moments Submitted.*Scored 8\/10 — Label the pivot\./);
  expect(done).not.toHaveTextContent("overdue");
  expect(returned).toHaveTextContent(/Food web Upcoming.*Turn the arrows\..*No due date/);

  await tab(/Exams/);
  expect(screen.getByText("Biology, Physics")).toBeVisible();
  expect(stored.schoolFeed.read()).toMatchObject({ materials: [], exams: feed.exams });
});

test("offline, the last feed stays, and only a manual reload shows an error", async () => {
  stored.schoolFeed.write(feed as never);
  disconnect();
  open();
  const refresh = await screen.findByRole("button", { name: "Refresh" });
  expect(screen.queryByText(/Couldn't reach your school/)).toBeNull();
  await userEvent.click(refresh);
  expect(await screen.findByText(/Couldn't reach your school/)).toBeVisible();
  expect(screen.getByRole("heading", { name: "Water" })).toBeVisible();
});

test("only the server's answer tells a student that she has no school", async () => {
  disconnect();
  open();
  expect(screen.getByRole("status", { name: "Loading" })).toBeInTheDocument();
  const retry = await screen.findByRole("button", { name: "Try again" });
  expect(screen.getByRole("heading", { name: "Your school could not be loaded" })).toBeVisible();
  answerRequests(() => [200, { member: false }]);
  await userEvent.click(retry);
  expect(await screen.findByRole("heading", { name: "You're not linked to a school yet" })).toBeVisible();
});

test("a school that was loaded at the first visit stays if it can't be refreshed", async () => {
  answerRequests(() => [200, feed]);
  open();
  const refresh = await screen.findByRole("button", { name: "Refresh" });
  disconnect();
  await userEvent.click(refresh);
  expect(await screen.findByText(/Couldn't reach your school/)).toBeVisible();
  expect(screen.getByRole("heading", { name: "Water" })).toBeVisible();
});
