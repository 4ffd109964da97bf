import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question, result, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { storedQuestionToRow } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { TestsScreen } from "./tests-screen.tsx";

vi.mock("~/lib/flags.ts", async (original) => ({
  ...(await original<typeof import("~/lib/flags.ts")>()),
  useSurfaceFlag: () => true,
}));

const getQuestionsByTopicTag = vi.fn(async (_subject: string, _topics: string[], limit: number) =>
  Array.from({ length: limit }, (_, at) => storedQuestionToRow(question(`${at}`, null), "physics")),
);

beforeEach(() => {
  stored.userStats.write({ subjects: ["Physics"] });
  const topics = ["Heat", "Light", "Motion", "Sound", "Units", "Waves"];
  vi.stubGlobal("vazuzevu", {
    query: {
      listInstalledSubjects: async () => [],
      getTopicTags: async () => topics.map((topic, at) => ({ topic, count: 12 + at })),
      getQuestionsByTopicTag,
    },
  });
});

test("the tests page shows the student's progress beside each entry", () => {
  const source = { kind: "paper", examBody: "waec", year: "2019", title: "Set 1" };
  stored.testHistory.write([
    {
      ...result(new Date().toISOString(), { Physics: [question("1", 1)] }, "paper"),
      source: source as never,
    },
  ]);
  stored.activeTest.write(running({ Physics: [question("1", 0, { flagged: true }), question("2", null)] }));
  renderPage(<TestsScreen />);
  expect(screen.getByText("1 of 2 answered · 1 flagged")).toBeVisible();
  expect(screen.getByRole("link", { name: /^Weak areas.*1 to fix$/ })).toBeVisible();
  expect(screen.getByRole("link", { name: /^Daily challenge.*Ready$/ })).toBeVisible();
  expect(
    screen.getByRole("link", { name: /^WAEC 2019 · Set 1.*Physics · Past paper · Today.*0%$/ }),
  ).toBeVisible();
});

test("up to five topics make a test against the clock", async () => {
  const { address } = renderPage(<TestsScreen />);
  await userEvent.click(screen.getByRole("button", { name: /^Test a topic/ }));
  await userEvent.click(await screen.findByRole("checkbox", { name: /^Heat/ }));
  expect(screen.getByRole("button", { name: "Start 12 questions" })).toBeVisible();
  for (const topic of screen.getAllByRole("checkbox").slice(1, 5)) await userEvent.click(topic);
  expect(screen.getByRole("checkbox", { name: /^Waves/ })).toBeDisabled();

  await userEvent.click(screen.getByRole("radio", { name: "Timed" }));
  getQuestionsByTopicTag.mockRejectedValueOnce(new Error("The disk is busy."));
  await userEvent.click(screen.getByRole("button", { name: "Start 20 questions" }));
  expect(await screen.findByText(/^The questions could not be loaded/)).toBeVisible();
  await userEvent.click(screen.getByRole("button", { name: "Start 20 questions" }));
  expect(getQuestionsByTopicTag).toHaveBeenCalledWith(
    "Physics",
    ["Heat", "Light", "Motion", "Sound", "Units"],
    20,
  );
  expect(address()).toBe("/test-taking");
  expect(stored.activeTest.read()).toMatchObject({
    ...{ mode: "exam", instantCorrections: false },
    subjects: { Physics: { year: "Random", qs: "20", time: "20" } },
  });
});
