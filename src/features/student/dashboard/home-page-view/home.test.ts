import { findByText, getByLabelText, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question, result, running } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = (name: string) => userEvent.click(getByRole(page, "button", { name }));

async function open(profile: object = { examTrack: true }) {
  vi.stubGlobal("vazuzevu", {
    db: { init: async () => {}, call: () => profile },
    query: { countDueFlashcards: async (subject: string) => (subject === "Physics" ? 7 : 1) },
  });
  await import("./home.ts");
}

beforeEach(() => {
  page.replaceChildren();
  vi.resetModules();
  // Each test imports the page again, which would define the same elements twice.
  vi.spyOn(customElements, "define").mockImplementation(() => {});
});

test("the page shows the student's stored progress", async () => {
  vi.setSystemTime(new Date(2026, 9, 5, 19));
  stored.userStats.write({ name: "Ada", subjects: ["Biology", "Physics"], dailyGoalHours: 3 });
  stored.testHistory.write([
    result("2026-10-04T12:00:00.000Z", { Biology: [question("a", 0), question("b", 1)] }),
  ]);
  stored.activeTest.write(running({ Mathematics: [], Physics: [], Chemistry: [] }));
  stored.focusDay.write({ date: "2026-10-05", mins: 90, sessions: 2 });
  await open();
  const texts = [
    "MONDAY 5 OCTOBER",
    "Good Evening, Ada",
    "Mathematics +2 more",
    "You haven't studied Biology in 1 day (last: 50%). Review it today.",
    "1h 30m",
    "90m today · 2 sessions",
    "90/180 min",
  ];
  for (const text of texts) expect(getByText(page, text)).toBeVisible();
  expect(await findByText(page, "Review Physics Flashcards")).toBeVisible();
  expect(getByText(page, "7 cards due · ~4 min")).toBeVisible();
  vi.useRealTimers();
});

test("a student who hasn't completed the set-up is greeted by the account's name", async () => {
  stored.user.write({ id: "ada", name: "Ada Obi" });
  await open();
  expect(getByRole(page, "heading", { level: 1 })).toHaveTextContent(/, Ada Obi$/);
});

test("a built-in quotation is shown if the service has none", async () => {
  answerRequests(({ url }) => (url.includes("quotes") ? [200, []] : [404]));
  await open();
  const motivation = getByText(page, "Daily Motivation").parentElement as HTMLElement;
  await new Promise((done) => setTimeout(done));
  expect(motivation).toHaveTextContent(/".+"— \w/);

  page.replaceChildren();
  vi.resetModules();
  answerRequests(({ url }) =>
    url.includes("quotes") ? [200, [{ text: "Go.", author: "Ada, poet" }]] : [404],
  );
  await open();
  expect(await findByText(page, '"Go."')).toBeVisible();
  expect(getByText(page, "— Ada")).toBeVisible();
});

test("a new exam replaces the one that is shown, and the student's others stay", async () => {
  const [jamb, neco] = ["2099-04-17", "2099-06-20"].map((examDate) => ({ examDate, subjects: ["Biology"] }));
  const examTracks = [
    { ...neco, examType: "NECO" },
    { ...jamb, examType: "JAMB" },
  ];
  stored.userStats.write({ name: "Ada", examTracks } as never);
  await open();
  expect(getByText(page, "17 April 2099")).toBeVisible();
  await press("Edit Exam");
  await press("WAEC");
  getByLabelText<HTMLInputElement>(page, "Exam Date").value = "2099-05-04";
  await press("Save Changes");
  expect(getByText(page, "4 May 2099")).toBeVisible();
  expect(stored.userStats.read()).toMatchObject({
    name: "Ada",
    exams: ["WAEC", "NECO"],
    examDate: "2099-05-04",
  });
});

test("if no exam is stored, a date alone saves JAMB, and without a date nothing is saved", async () => {
  await open();
  expect(getByText(page, "Suggested")).toBeVisible();
  await press("Edit Exam");
  const date = getByLabelText<HTMLInputElement>(page, "Exam Date");
  date.value = "";
  await press("Save Changes");
  expect(stored.userStats.read()).toEqual({});
  await press("Edit Exam");
  date.value = "2099-04-17";
  await press("Save Changes");
  expect(stored.userStats.read()).toMatchObject({ exams: ["JAMB"], examDate: "2099-04-17" });
});

test.each([
  ["", 2],
  ["0.2", 0.5],
  ["20", 12],
  ["1.5", 1.5],
])("a daily goal of %j is kept as %s hours", async (typed, hours) => {
  await open();
  await userEvent.click(getByRole(page, "button", { name: /Today's Goal/ }));
  getByRole<HTMLInputElement>(page, "spinbutton").value = typed;
  await press("Save Goal");
  expect(stored.userStats.read()).toEqual({ studyGoalHours: hours });
  expect(getByText(page, `0/${60 * hours} min`)).toBeVisible();
});

test("one button starts, pauses and resumes a focus session", async () => {
  await open();
  await press("Start Session");
  await press("50 min");
  await press("Start Timer");
  expect(getByRole(page, "timer")).toHaveTextContent("50:00");
  await press("Pause");
  expect(getByText(page, "PAUSED")).toBeVisible();
  await press("Resume");
  expect(getByText(page, "FOCUS")).toBeVisible();
  await press("Pause");
});

test("without an examination the lessons come first, unless the question bank can't be read", async () => {
  await open({ examTrack: false, gradeLevel: "SS2" });
  expect(await findByText(page, "BUILDING MOMENTUM")).toBeVisible();
  expect(getByText(page, "Exam Countdown")).not.toBeVisible();

  page.replaceChildren();
  vi.resetModules();
  const warning = vi.spyOn(console, "warn").mockImplementation(() => {});
  await open({ error: "DB not initialized" });
  await vi.waitFor(() =>
    expect(warning).toHaveBeenCalledWith(
      "[home] Could not read student_profile, defaulting to exam mode:",
      "DB not initialized",
    ),
  );
  expect(getByText(page, "Exam Countdown")).toBeVisible();
});
