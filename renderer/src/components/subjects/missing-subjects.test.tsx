import { screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { MockExamScreen } from "~/components/practice/mock/mock-exam-screen.tsx";
import { TestSetupScreen } from "~/components/practice/setup/test-setup-screen.tsx";
import { TestTakingScreen } from "~/components/practice/sitting/test-taking-screen.tsx";
import { buildSessionConfig } from "~/lib/practice/session-builders.ts";
import { storedQuestionToRow } from "~/lib/practice/stored-question.ts";
import { saveActiveTestSession } from "~/lib/practice/test-session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useInstallJobs } from "~/lib/subjects/use-install-jobs.ts";

/** Number of questions on this computer, by subject. */
let bank: Record<string, number>;

beforeEach(() => {
  bank = { physics: 50 };
  useInstallJobs.setState({}, true);
  stored.userStats.write({ subjects: ["Physics", "Music"] });
  const held = (name: string) => bank[name.toLowerCase()] ?? 0;
  vi.stubGlobal("vazuzevu", {
    log() {},
    content: { installPackage: vi.fn() },
    query: {
      listInstalledSubjects: async () => Object.keys(bank),
      getSubjectContentCounts: async (name: string) => ({ questions: held(name), flashcards: 0 }),
      getPracticeYearCounts: async (name: string) => [{ year: "2026", count: held(name) }],
      getPracticeQuestions: async (name: string) =>
        held(name) ? [storedQuestionToRow(question("1", null), name)] : [],
      getSyllabus: async () => [],
      getTopicQuestions: async () => [],
      getLocalBundle: async () => ({ questions: [{}] }),
    },
    mutation: {
      installSubjectBundle: async (slug: string) => {
        bank[slug] = 50;
        return 50;
      },
    },
  });
  const music = { slug: "music", name: "Music", hasPackage: true, leanFileSize: 98_304 };
  const art = { slug: "art", name: "Art" };
  answerRequests(({ path }) => (path.endsWith("/subjects-meta") ? [200, { subjects: [music, art] }] : [404]));
});

const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole("button", { name }));

test("the test builder installs a missing subject and keeps the student's choices", async () => {
  renderPage(<TestSetupScreen />, { path: "/test-setup" });
  await press("Physics");
  await press("Music");
  await userEvent.selectOptions(screen.getByLabelText("Number of questions for Physics"), "10");
  // The download fails, so the student installs the shipped copy.
  await press("Download Music · 96 KB");
  await press("Use the offline copy (latest year only)");
  expect(await screen.findByText("50 questions · 80 min")).toBeVisible();
  expect(screen.queryByText(/no questions match/)).toBeNull();
  expect(screen.getByRole("button", { name: "Start test" })).toBeEnabled();
});

test("a mock exam names a missing subject and can install it", async () => {
  renderPage(<MockExamScreen />, { path: "/mock" });
  await userEvent.click(screen.getByRole("radio", { name: /^Your own paper/ }));
  await press("Physics");
  await press("Music");
  expect(await screen.findByText(/left out of the paper: Music\.$/)).toBeVisible();
  await press("Download Music · 96 KB");
  await press("Use the offline copy (latest year only)");
  await vi.waitFor(() => expect(screen.queryByText(/left out of the paper/)).toBeNull());
  expect(screen.getByRole("button", { name: "Music" })).toBePressed();
});

test("a test without questions starts after its subject has been installed", async () => {
  saveActiveTestSession(
    buildSessionConfig("exam", "UTME", false, { Music: { year: "Random", qs: "1", time: "1" } }),
  );
  renderPage(<TestTakingScreen />, { path: "/test-taking" });
  await press("Download Music · 96 KB");
  await press("Use the offline copy (latest year only)");
  expect(await screen.findAllByRole("radio")).toHaveLength(4);
});

test("a subject outside the student's list can be added in the test builder", async () => {
  renderPage(<TestSetupScreen />, { path: "/test-setup" });
  await press("Physics");
  await press("Add subjects");
  const dialog = within(screen.getByRole("dialog", { name: "Add subjects" }));
  await userEvent.click(await dialog.findByRole("button", { name: "Add bundled copy" }));
  await userEvent.keyboard("{Escape}");
  await press("Art");
  expect(await screen.findByText("80 questions · 80 min")).toBeVisible();
});
