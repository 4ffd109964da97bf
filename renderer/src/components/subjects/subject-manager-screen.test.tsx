import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { Toaster } from "~/components/toaster.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { useInstallJobs } from "~/lib/subjects/use-install-jobs.ts";
import { recordSubjectVersion } from "~/lib/subjects/versions.ts";
import { SubjectManagerScreen } from "./subject-manager-screen.tsx";

type Counts = { questions: number; flashcards: number };
const BIOLOGY = { slug: "biology", name: "Biology", hasPackage: true, version: 2 };
const PHYSICS = { slug: "physics", name: "Physics", hasPackage: true, version: 1, stream: "Science" };

let bank: Record<string, Counts>;
let subjectsOfOthers: string[];
const removeSubjectContent = vi.fn(async (slug: string) => {
  delete bank[slug];
});

beforeEach(() => {
  bank = { biology: { questions: 40, flashcards: 9 } };
  subjectsOfOthers = ["Physics"];
  removeSubjectContent.mockClear();
  useInstallJobs.setState({}, true);
  const named = (name: string) => bank[name.toLowerCase()];
  vi.stubGlobal("vazuzevu", {
    log() {},
    content: { installPackage: vi.fn() },
    records: { subjectsOfOthers: async () => subjectsOfOthers },
    query: {
      listInstalledSubjects: async () => Object.keys(bank).filter((slug) => bank[slug]?.questions),
      getSubjectContentCounts: async (name: string) => named(name) ?? { questions: 0, flashcards: 0 },
      getLocalBundle: async () => ({ questions: [{}, {}] }),
    },
    mutation: {
      removeSubjectContent,
      installSubjectBundle: async (slug: string) => {
        bank[slug] = { questions: 2, flashcards: 0 };
        return 2;
      },
    },
  });
  stored.userStats.write({ subjects: ["Biology"] });
  recordSubjectVersion("biology", { version: "1", source: "server" });
});

/** The server offers these subjects and refuses every download. */
function open(...subjects: object[]) {
  answerRequests(({ path }) => (path.endsWith("/subjects-meta") ? [200, { subjects }] : [404]));
  renderPage(
    <>
      <SubjectManagerScreen />
      <Toaster />
    </>,
  );
}
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole("button", { name }));

test.each([
  [
    "206 questions",
    { questions: 206, flashcards: 0 },
    { questions: 0, flashcards: 0 },
    /those would be removed\. Your progress/,
  ],
  [
    "40 flashcards",
    { questions: 1, flashcards: 40 },
    { questions: 5, flashcards: 0 },
    /those would be removed\. Your questions, your progress/,
  ],
  [
    "2 questions and 3 flashcards",
    { questions: 2, flashcards: 3 },
    { questions: 0, flashcards: 0 },
    /test history are not affected\.$/,
  ],
])("an update that removes %s asks for confirmation", async (losses, here, counts, sentence) => {
  bank.biology = here;
  open({ ...BIOLOGY, counts });
  expect(
    await screen.findByText(
      `The server's copy has no ${losses.replace("and", "or")} — updating would remove them.`,
    ),
  ).toBeVisible();
  await press("Update Biology");
  const question = screen.getByRole("dialog", { name: "Update Biology?" });
  expect(question).toHaveTextContent(`The server's copy has no ${losses}. Updating`);
  expect(within(question).getByText(sentence)).toBeVisible();
  await press("Cancel");
  expect(useInstallJobs.getState()).toEqual({});
});

test("after a failed download the shipped copy is offered, but never to replace a complete subject", async () => {
  // Questions of an interrupted first install.
  bank.physics = { questions: 12, flashcards: 0 };
  open(BIOLOGY, PHYSICS);
  await press("Update Biology");
  const refusal = "The server has no package published for this subject yet.";
  expect(await screen.findByText(refusal)).toBeVisible();
  expect(screen.queryByRole("button", { name: /offline copy/ })).toBeNull();

  await press(/^Download/);
  await press("Use the offline copy (latest year only)");
  expect(await screen.findByText("Physics added from bundled content — 2 questions")).toBeVisible();
  expect(await screen.findByText("2 subjects installed · 42 questions · 9 flashcards")).toBeVisible();
  expect(screen.getByText("Bundled snapshot")).toBeVisible();
  expect(stored.contentVersions.read().physics).toMatchObject({ version: "bundled", questionCount: 2 });
});

test("a chosen subject that was never installed is listed first and can be removed", async () => {
  stored.userStats.write({ subjects: ["Biology", "Physics", "Drama"] });
  open({ slug: "art", name: "Art" }, BIOLOGY, PHYSICS);
  // The server doesn't offer Drama, but it is listed so that the student can remove it.
  expect(await screen.findByText(/^2 subjects installed/)).toBeVisible();
  const addable = within(screen.getByRole("region", { name: /^Add subjects/ }));
  await waitFor(() =>
    expect(addable.getAllByRole("listitem").map((card) => card.textContent)).toEqual([
      "PhysicsScienceDownload",
      "ArtTap to addAdd bundled copy",
    ]),
  );
  await userEvent.type(screen.getByRole("searchbox"), "SCIENCE ");
  expect(addable.getAllByRole("listitem")).toHaveLength(1);
  await userEvent.type(screen.getByRole("searchbox"), "x");
  expect(screen.getByText("No subject matches “SCIENCE x”.")).toBeVisible();
  await userEvent.clear(screen.getByRole("searchbox"));
  await press("Remove Physics");
  await press("Remove");
  await waitFor(() => expect(stored.userStats.read().subjects).toEqual(["Biology", "Drama"]));
});

test("a removed subject disappears from the student's list; one that can't be removed says why", async () => {
  open(BIOLOGY);
  removeSubjectContent.mockRejectedValueOnce(new Error("This subject is being installed."));
  for (const _attempt of [1, 2]) {
    await press("Remove Biology");
    await press("Remove");
  }
  expect(await screen.findByText("Biology: This subject is being installed.")).toBeVisible();
  expect(await screen.findByText("Biology removed")).toBeVisible();
  expect(screen.getByText("No subjects installed yet")).toBeVisible();
  expect([stored.userStats.read().subjects, stored.contentVersions.read()]).toEqual([[], {}]);
});

test("a removed subject that another student has chosen stays here, and is added again without a download", async () => {
  subjectsOfOthers = ["Biology"];
  open(BIOLOGY);
  await press("Remove Biology");
  expect(screen.getByRole("dialog")).toHaveTextContent("stay on this computer for another student");
  await press("Remove");
  expect(await screen.findByText("No subjects installed yet")).toBeVisible();
  expect(removeSubjectContent).not.toHaveBeenCalled();
  await press("Add");
  expect(await screen.findByText("Biology added")).toBeVisible();
  expect(screen.getByText("1 subject installed · 40 questions · 9 flashcards")).toBeVisible();
  expect(screen.getByText("Server · v1")).toBeVisible();
});

test("removing a renamed subject deletes its questions under the old name", async () => {
  stored.userStats.write({ subjects: ["Use of English"] });
  open(BIOLOGY);
  await press("Remove Use of English");
  await press("Remove");
  await waitFor(() => expect(removeSubjectContent).toHaveBeenCalledWith("english-language"));
});

test("checking for updates reports the result, or that the server can't be reached", async () => {
  open({ ...BIOLOGY, version: 1 });
  await press("Check Updates");
  expect(await screen.findByText("All 1 subjects are up to date")).toBeVisible();
  answerRequests(() => [200, { subjects: [BIOLOGY] }]);
  await press("Check Updates");
  expect(await screen.findByText("1 subject has an update available")).toBeVisible();
  expect(screen.getByText("Version 1 → version 2")).toBeVisible();
  answerRequests(() => [503]);
  await press("Check Updates");
  expect(await screen.findByText(/^Could not reach the server/)).toBeVisible();
  expect(screen.getByText("Offline — cached catalog")).toBeVisible();
});
