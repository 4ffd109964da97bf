import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { Toaster } from "~/components/toaster.tsx";
import { questionRowToStored } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { ReviewedQuestion } from "../reviewed-question.tsx";
import { GenerateTestScreen } from "./generate-test-screen.tsx";

const questionText = "If a <b and \\(x<y\\), which is true?";

beforeEach(() => {
  stored.userStats.write({ subjects: ["Physics", "Music"] });
  const topics = Array.from({ length: 9 }, (_, at) => ({
    skillId: `s${at}`,
    topic: `Topic ${at}`,
    part: "",
  }));
  vi.stubGlobal("vazuzevu", { query: { getSkillUniverse: async () => topics } });
});

const open = () =>
  renderPage(
    <>
      <GenerateTestScreen preferred={null} />
      <Toaster />
    </>,
  );
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

test("a generated set can be read and then taken as a test; markup in it is shown as text", async () => {
  const options = { a: "b <a", b: "a", c: "c", d: "d" };
  const question = { questionText, options, correctAnswer: "b", explanation: "", topic: "Topic 1" };
  const calls = answerRequests(() => [200, { questions: [question], dropped: 1 }]);
  const { address, unmount } = open();
  await userEvent.click(await screen.findByRole("button", { name: "Topic 1" }));
  await press("Generate");
  expect(await screen.findByText("1 question was discarded as unusable.")).toBeVisible();
  expect(calls.at(-1)).toMatchObject({
    path: "/ai/generate-test",
    body: { subject: "Physics", topics: ["Topic 1"], count: 10, difficulty: "standard", examBody: "jamb" },
  });
  await press("Sit this set");
  expect(address()).toBe("/test-taking");
  const session = stored.activeTest.read();
  expect(session?.subjects).toEqual({ Physics: { year: "AI", qs: "1", time: "5" } });

  unmount();
  const [row] = session?.preloadedQuestions?.physics ?? [];
  renderPage(<ReviewedQuestion question={questionRowToStored(row as NonNullable<typeof row>)} />);
  expect(screen.getByText(/^If a <b and/)).toHaveTextContent("which is true?");
  expect(screen.getByRole("math")).toHaveAccessibleName("x<y");
  expect(screen.getByText("b <a")).toBeVisible();
});

test("a set covers at most eight topics, and changing the subject clears them", async () => {
  open();
  for (const topic of await screen.findAllByRole("button", { name: /^Topic/ })) await userEvent.click(topic);
  expect(screen.getByText("8 topics")).toBeVisible();
  expect(screen.getByText("Eight topics is the most one set can cover.")).toBeVisible();
  await userEvent.selectOptions(screen.getByRole("combobox", { name: "Subject" }), "Music");
  expect(screen.getByText("Anywhere in the subject")).toBeVisible();
});

test("a failed generation shows the server's message, and an answer without questions leaves no set", async () => {
  answerRequests(() => [200, { dropped: 10 }]);
  open();
  await press("Generate");
  expect(await screen.findByText("10 questions were discarded as unusable.")).toBeVisible();
  expect(screen.getByText("Your questions will appear here")).toBeVisible();

  answerRequests(() => [503, { message: "The writers are resting. Try again in a minute." }]);
  await press("Generate");
  expect(await screen.findByText("The writers are resting. Try again in a minute.")).toBeVisible();
  expect(screen.getByText("Your questions will appear here")).toBeVisible();
});
