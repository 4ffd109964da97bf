import { act, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";
import { CommandPaletteDialog } from "./command-palette.tsx";
import { experienceEntries, pagesOffered } from "./palette-pages.ts";
// Loaded beforehand: the palette loads it when it opens, which can take seconds on a busy computer.
import "./palette-dialog.tsx";

const row = (id: string) => ({
  id,
  questionText: `<b>Find</b> \\(x\\) in ${id}`,
  options: "{}",
  correctAnswer: "a",
});
const findQuestions = vi.fn(async (subjects: string[]) =>
  subjects.map((subject) => ({ subject, question: row(subject) })),
);
const getSyllabus = vi.fn(async (subject: string) => [
  { id: subject, topic: `Waves in ${subject}`, keywords: ["crest"] },
]);
let toggle = () => {};

beforeEach(() => {
  findQuestions.mockClear();
  vi.stubGlobal("requestIdleCallback", (run: () => void) => run());
  useUiStore.setState(useUiStore.getInitialState());
  stored.userStats.write({ subjects: ["Art", "Biology", "Physics"] });
  stored.featureFlags.write({ learning_content_enabled: true });
  vi.stubGlobal("vazuzevu", {
    onCommandPaletteToggle: (listener: () => void) => {
      toggle = listener;
      return () => {};
    },
    query: {
      findQuestions,
      getSyllabus,
      listLibraryItems: () => Promise.reject(new Error("closed")),
      countDueFlashcards: async () => 2,
    },
  });
});

async function open() {
  const page = renderPage(<CommandPaletteDialog />);
  act(toggle);
  await screen.findByRole("option", { name: /Review due flashcards/ });
  return page;
}
const options = (group: string) =>
  within(screen.getByRole("group", { name: group }))
    .getAllByRole("option")
    .map(({ textContent }) => textContent);

test("the palette opens with the next steps, and Enter opens the first one", async () => {
  stored.activeTest.write(running({ Biology: [question("a", 0), question("b", null)] }));
  const { address } = await open();
  expect(options("Do next").slice(0, 2)).toEqual([
    "Finish your test1 of 2 answered",
    "Review due flashcards6",
  ]);
  await userEvent.keyboard("{Enter}");
  expect(address()).toBe("/test-taking");
});

test("pages opened from the palette are listed first the next time, newest first", async () => {
  stored.recentPages.write(["/notes", "/settings", "/gone", "/plan", "/help"]);
  const { address } = await open();
  await userEvent.keyboard("sett{Enter}");
  expect(address()).toBe("/settings");
  expect(stored.recentPages.read()).toEqual(["/settings", "/notes", "/gone", "/plan", "/help"]);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  act(toggle);
  expect(screen.getByRole("combobox")).toHaveValue("");
  expect(options("Recent")).toEqual(["Settings", "Notes", "Plan", "Help and FAQ"]);
});

test("a topic opens the list of its subject's topics", async () => {
  const { address } = await open();
  await userEvent.keyboard("waves in bi{Enter}");
  expect(address()).toBe("/syllabus?subject=Biology&filter=all");
});

test("a search lists everything that matches, however much it is", async () => {
  const topics = Array.from({ length: 45 }, (_, id) => ({ id: `${id}`, topic: `Wave ${id}`, keywords: [] }));
  getSyllabus.mockResolvedValueOnce(topics);
  await open();
  await userEvent.keyboard("wave ");
  await waitFor(() => expect(options("Topics")).toHaveLength(47));
});

test("three letters find topics by their keywords, and questions of every subject", async () => {
  const { address } = await open();
  await userEvent.keyboard("cr");
  expect(options("Topics")).toEqual([
    "Waves in ArtArt",
    "Waves in BiologyBiology",
    "Waves in PhysicsPhysics",
  ]);
  await userEvent.keyboard("est");
  const [first] = within(await screen.findByRole("group", { name: "Questions" })).getAllByRole("option");
  expect(options("Questions")).toEqual([
    "Find x in ArtArt",
    "Find x in BiologyBiology",
    "Find x in PhysicsPhysics",
  ]);
  expect(findQuestions.mock.calls).toEqual([[["Art", "Biology", "Physics"], "crest"]]);

  if (first) await userEvent.click(first);
  await waitFor(() => expect(address()).toBe("/test-taking"));
  expect(stored.activeTest.read()?.preloadedQuestions).toEqual({ art: [row("Art")] });
});

test("the palette reports no results only after the question search has ended", async () => {
  findQuestions.mockResolvedValue([]);
  await open();
  await userEvent.keyboard("zzz");
  expect(screen.queryByText(/Nothing matches/)).toBeNull();
  expect(await screen.findByText(/^Nothing matches “zzz”/)).toBeVisible();
});

test("the palette offers the pages that the student's flags enable, and the syllabus with them", () => {
  const labels = (flags: object) => pagesOffered({ ...flags }).map(({ label }) => label);
  const on = { desktop_experience_enabled: true };
  expect(labels({})).not.toContain("Syllabus");
  expect(labels({ topic_features_enabled: true, desktop_syllabus_v2: true })).toContain("Syllabus");
  expect(labels({ ...on, voice_v2_enabled: true })).toEqual(
    expect.arrayContaining(["Syllabus", "Saved quotes"]),
  );
  const { added, hidden } = experienceEntries({ ...on, learn_hub_v2_enabled: true });
  expect([added.map(({ label }) => label), hidden]).toEqual([["Explain a topic"], ["/profile"]]);
});
