import { act, fireEvent, screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { localDayIso } from "#common/calendar-days.ts";
import { question, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { manualTask } from "~/lib/plan/study-tasks.ts";
import { invalidatePrepScore } from "~/lib/readiness/prep-score.ts";
import { stored } from "~/lib/storage/stored.ts";
import { HomeScreen } from "./home-screen.tsx";
import { PomodoroCard } from "./pomodoro-card.tsx";

const flags = ["desktop_experience_enabled", "learn_hub_v2_enabled", "voice_v2_enabled"];
const inDays = (days: number) => localDayIso(new Date(Date.now() + days * 86_400_000));
const sitting = (examDate: string) => [{ examType: "JAMB", examDate, subjects: [] }];
let prefersStillness = false;

beforeEach(() => {
  stored.featureFlags.write(Object.fromEntries(flags.map((flag) => [flag, true])));
  stored.userStats.write({
    name: "Ada Obi",
    subjects: ["Biology", "Physics"],
    examTracks: sitting(inDays(40)),
  });
  vi.stubGlobal("matchMedia", () => ({
    matches: prefersStillness,
    addEventListener() {},
    removeEventListener() {},
  }));
});
afterEach(() => {
  vi.useRealTimers();
  invalidatePrepScore();
});

test("the home page works without the question bank and offline", () => {
  renderPage(<HomeScreen />);
  expect(screen.getByRole("heading", { level: 1 })).toHaveTextContent("Welcome, Ada");
  expect(screen.getByText(/^JAMB in \d\d days\.$/)).toBeVisible();
  expect(screen.getByRole("heading", { name: "You're on top of today" })).toBeVisible();
  expect(screen.getAllByText("Not started here yet")).toHaveLength(2);
});

test("readiness and coverage are calculated from the question bank", async () => {
  const answer = { id: "1", skillIds: ["cells"], difficulty: 0, correct: true, timestamp: Date.now() };
  vi.stubGlobal("vazuzevu", {
    query: {
      getLearningEvents: async () => [answer],
      listInstalledSubjects: async () => ["biology"],
      getSkillUniverse: async (subject: string) =>
        subject === "Biology" ? [{ skillId: "cells", topic: "", part: "" }] : [],
      getQuestionSkills: async () => [],
    },
  });
  renderPage(<HomeScreen />);
  expect(await screen.findByText("14% exam ready · 100% of syllabus started")).toBeVisible();
  expect(screen.getByText("Not on this computer yet")).toBeVisible();
});

test("the home page doesn't mention a past exam", () => {
  stored.userStats.write({ name: "Ada", examTracks: sitting(inDays(-1)) });
  renderPage(<HomeScreen />);
  expect(screen.queryByText(/JAMB is|JAMB in/)).toBeNull();
  expect(screen.getByText("Suggested")).toBeVisible();
});

test("the student can change the exam date on the home page", async () => {
  renderPage(<HomeScreen />);
  await userEvent.click(screen.getByRole("button", { name: "Edit Exam" }));
  const form = screen.getByRole("dialog");
  await userEvent.click(within(form).getByRole("radio", { name: "WAEC" }));
  await userEvent.click(within(form).getByRole("radio", { name: "Other" }));
  fireEvent.change(within(form).getByLabelText("Exam Date"), { target: { value: inDays(10) } });
  await userEvent.click(within(form).getByRole("button", { name: "Save Changes" }));
  expect(screen.queryByRole("dialog")).toBeNull();
  expect(stored.userStats.read().exams).toEqual(["JAMB", "WAEC"]);
  expect(screen.getByRole("complementary", { name: "Today" })).toHaveTextContent(/days leftWAEC/);
  expect(screen.getByText(/^WAEC in \d+ days\.$/)).toBeVisible();
});

test("after a night in sleep mode the home page shows the new day", () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 1, 22), toFake: ["Date"] });
  stored.userStats.write({ name: "Ada", examTracks: sitting("2026-05-02") });
  renderPage(<HomeScreen />);
  expect(screen.getByRole("heading", { name: "JAMB is tomorrow" })).toBeVisible();
  vi.setSystemTime(new Date(2026, 4, 2, 0, 20));
  fireEvent.focus(window);
  expect(screen.getByRole("heading", { name: "JAMB is today" })).toBeVisible();
  expect(screen.getByRole("complementary", { name: "Today" })).toHaveTextContent(/0days left/);
  expect(screen.getByText("Saturday 2 May")).toBeVisible();
});

test("the home page offers to continue a test after a power cut", () => {
  renderPage(<HomeScreen />);
  act(() => void stored.activeTest.write(running({ Biology: [question("a", 0), question("b", null)] })));
  expect(screen.getByText("1 of 2 answered")).toBeVisible();
});

test("the home page works with a damaged test result and a damaged task", () => {
  const task = { id: "1", title: "Read on", dueDate: inDays(0), completed: false };
  localStorage.setItem("vazuzevu_study_tasks", JSON.stringify([null, task]));
  localStorage.setItem("test_history", JSON.stringify([null, {}, { subjects: [null] }]));
  renderPage(<HomeScreen />);
  expect(screen.getByRole("heading", { name: "Read on" })).toBeVisible();
});

test("what was left yesterday is among today's tasks", async () => {
  stored.studyTasks.write([manualTask("Read chapter 3", inDays(-1), 0)]);
  renderPage(<HomeScreen />);
  expect(await screen.findByText("1 of 1 remaining today")).toBeVisible();
  expect(screen.getByRole("heading", { name: "Read chapter 3" })).toBeVisible();
});

test("a quotation can be saved and removed again", async () => {
  renderPage(<HomeScreen />);
  await userEvent.click(screen.getByRole("button", { name: /^Quote: / }));
  const toggle = screen.getByRole("checkbox");
  await userEvent.click(toggle);
  expect(toggle).toBeChecked();
  expect(stored.savedQuotes.read()).toHaveLength(1);
  await userEvent.click(toggle);
  expect(toggle).not.toBeChecked();
  expect(stored.savedQuotes.read()).toEqual([]);
});

test("a focus session has the length that was chosen last", async () => {
  renderPage(<PomodoroCard />);
  await userEvent.click(screen.getByRole("button", { name: "Start Session" }));
  await userEvent.type(screen.getByRole("spinbutton"), "40");
  expect(screen.getByRole("button", { name: "Start 40 min" })).toBeVisible();
  await userEvent.click(screen.getByText("15 min"));
  expect(screen.getByRole("button", { name: "Start 15 min" })).toBeVisible();
});

test("the pictures rotate, except under the pointer, after a choice or with reduced motion", () => {
  vi.useFakeTimers();
  const current = () => screen.getByRole("img", { name: /^Update/ }).getAttribute("alt");
  const pass = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds));
  const { unmount } = renderPage(<HomeScreen />);
  pass(4500);
  expect(current()).toBe("Update 2");
  fireEvent.pointerEnter(screen.getByRole("region", { name: "Updates from Vazuzevu" }));
  pass(9000);
  expect(current()).toBe("Update 2");
  act(() => screen.getByRole("button", { name: "Show update 2 of 2" }).focus());
  fireEvent.pointerLeave(screen.getByRole("region", { name: "Updates from Vazuzevu" }));
  pass(9000);
  expect(current()).toBe("Update 2");
  unmount();

  prefersStillness = true;
  renderPage(<HomeScreen />);
  pass(4500);
  expect(current()).toBe("Update 1");
  fireEvent.click(screen.getByRole("button", { name: "Show update 2 of 2" }));
  expect(current()).toBe("Update 2");
  prefersStillness = false;
});

test("a banner names the student's subjects that have an update, the first two by name", () => {
  stored.userStats.write({ subjects: ["Biology", "Chemistry", "Physics"] });
  // Geography is another student's on the same computer.
  stored.contentUpdatesPending.write(["biology", "chemistry", "geography", "physics"]);
  renderPage(<HomeScreen />);
  const banner = screen.getByRole("link", {
    name: /^Updated questions are ready for Biology, Chemistry, Physics/,
  });
  expect(banner).toHaveTextContent("Updated questions for Biology, Chemistry +1");
});

test("XP for a finished task shows even if the storage is full", () => {
  stored.studyTasks.write([{ ...manualTask("Read", "2026-03-02", 0), completed: true }]);
  const full = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  renderPage(<HomeScreen />);
  expect(screen.getByRole("button", { name: "7 XP" })).toBeVisible();
  full.mockRestore();
});

const createdAt = "2026-03-02T12:00:00Z";
const notifications = [
  { id: "1", title: "Biology has a new practical", body: "", read: false, createdAt, route: "plan" },
  // The server sends null for missing values.
  {
    id: "2",
    title: "The office is closed",
    body: null,
    read: false,
    createdAt,
    route: null,
    routeParams: null,
  },
];

test("pressing a notification marks it as read and opens its page", async () => {
  stored.token.write("token");
  const calls = answerRequests(({ path }) => {
    if (path === "/notifications/unread-count") return [200, { unreadCount: 2 }];
    return [200, path === "/notifications" ? { notifications } : {}];
  });
  const { address } = renderPage(<HomeScreen />);
  await userEvent.click(await screen.findByLabelText("Notifications, 2 unread"));
  const closed = (await screen.findByText("The office is closed")).closest("button") as HTMLElement;
  expect(closed).toHaveTextContent("(unread)");
  await userEvent.click(closed);
  expect(closed).not.toHaveTextContent("(unread)");
  await userEvent.click(screen.getByText("Biology has a new practical"));
  expect(address()).toBe("/plan");
  const reads = calls.filter(({ path }) => path === "/notifications/mark-read");
  expect(reads.map(({ body }) => body)).toEqual([{ ids: ["2"] }, { ids: ["1"] }]);
  expect(screen.getByLabelText("Notifications")).toBeInTheDocument();
});

test("the inbox loads older notifications, marks all as read and starts at the top next time", async () => {
  const pages: Record<string, object> = {
    "/notifications": { notifications: notifications.slice(0, 1), hasMore: true, cursor: "1" },
    "/notifications?before=1": { notifications: notifications.slice(1) },
  };
  const calls = answerRequests(({ path }) => [200, pages[path]]);
  renderPage(<HomeScreen />, { path: "/?inbox=1" });
  await userEvent.click(await screen.findByRole("button", { name: "Show older" }));
  expect(await screen.findByText("The office is closed")).toBeVisible();
  await userEvent.click(screen.getByRole("button", { name: "Mark all as read" }));
  expect(screen.queryByText("(unread)")).not.toBeInTheDocument();
  expect(calls.at(-1)).toMatchObject({ path: "/notifications/mark-read", body: {} });

  await userEvent.keyboard("{Escape}");
  await userEvent.click(screen.getByLabelText("Notifications"));
  expect(await screen.findByText("(unread)")).toBeVisible();
  expect(screen.queryByText("The office is closed")).not.toBeInTheDocument();
});

test("an inbox that failed to load can be loaded again", async () => {
  renderPage(<HomeScreen />, { path: "/?inbox=1" });
  expect(await screen.findByText("Notifications could not be loaded")).toBeVisible();
  answerRequests(() => [200, {}]);
  await userEvent.click(screen.getByRole("button", { name: "Try again" }));
  expect(await screen.findByText("Nothing here yet")).toBeVisible();
});
