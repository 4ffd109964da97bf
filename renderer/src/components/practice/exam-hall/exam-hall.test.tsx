import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { question, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import { decideUnfinishedTest } from "~/lib/practice/setup/unfinished-test.ts";
import {
  getActiveTestSession,
  saveActiveTestSession,
  type TestSession,
} from "~/lib/practice/test-session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { TestTakingScreen } from "../sitting/test-taking-screen.tsx";

const mock = (more?: Partial<TestSession["run"]>) => {
  const fifth = { options: ["right", "wrong", "worse", "worst", "fifth"] };
  const session = running(
    { Biology: [question("cell", null), question("leaf", null, fifth)], Physics: [question("light", null)] },
    { cbt: "jamb" },
  );
  return { ...session, run: { ...session.run, ...more } as TestSession["run"] };
};

async function open(session: TestSession) {
  saveActiveTestSession(session);
  const { address } = renderPage(<TestTakingScreen />, { path: "/test-taking" });
  await screen.findByRole("heading", { level: 1 });
  return Object.assign(userEvent.setup(), { address });
}

const isAt = (number: number, count: number) =>
  expect(screen.getByRole("heading", { name: `Question ${number} of ${count}` })).toBeVisible();
const chosen = () => screen.queryByRole("radio", { checked: true })?.textContent;

test("the clock starts with the exam, and the whole exam can be taken with the exam hall's keys", async () => {
  stored.user.write({ id: "ada", fullName: "Ada Obi" });
  const user = await open(mock());
  expect(screen.getByText("AO")).toBeVisible();
  await user.keyboard("b");
  expect(getActiveTestSession()?.run?.endsAt).toBeNull();
  expect(screen.getByRole("button", { name: "Start exam" })).toHaveFocus();
  await user.keyboard("{Enter}");
  expect(getActiveTestSession()?.run?.endsAt).toBeGreaterThan(Date.now());

  // "e" is no option of this question, and digits and "f" have no function.
  await user.keyboard("e2f");
  expect(chosen()).toBeUndefined();
  await user.keyboard("b");
  expect(chosen()).toBe("Bwrong");
  await user.keyboard("{n>5/}");
  isAt(2, 2);
  await user.keyboard("E{ArrowRight}");
  isAt(1, 1);
  await user.keyboard("p");
  expect(chosen()).toBe("Efifth");
  expect(screen.getByRole("button", { name: "Question 1, attempted" })).toBeVisible();

  await user.keyboard("s");
  const asked = screen.getByRole("dialog", { name: "Submit your examination?" });
  expect(asked).toHaveTextContent("You have attempted 2 of 3 questions. 1 not attempted will score zero.");
  expect(within(asked).getByRole("button", { name: /^Return to exam/ })).toHaveFocus();
  await user.keyboard("anr");
  await waitFor(() => expect(asked).not.toBeInTheDocument());
  expect(chosen()).toBe("Efifth");
  await user.keyboard("y");
  isAt(2, 2);
  await user.keyboard("sy");
  await waitFor(() => expect(user.address()).toBe("/review?result=last"));
  expect(getTestHistory()).toMatchObject([{ subjects: [{ wrong: 2 }, { unanswered: 1 }] }]);
});

test("keys typed into the calculator or a report don't control the exam", async () => {
  const user = await open(mock({ endsAt: Date.now() + 50_000 }));
  await user.click(screen.getByRole("button", { name: "Calculator" }));
  await user.keyboard("2*3=abns");
  expect(within(screen.getByRole("dialog", { name: "Calculator" })).getByRole("status")).toHaveTextContent(
    "6",
  );
  await user.keyboard("{Escape}");
  await user.click(screen.getByRole("button", { name: "Report a problem with this question" }));
  await user.keyboard("abns");
  await user.keyboard("{Escape}");
  isAt(1, 2);
  expect(chosen()).toBeUndefined();
});

test("an exam whose deadline passed while the student was away is handed in with every answer", async () => {
  const late = mock({ endsAt: Date.now() - 1000 });
  const [first] = late.run?.questions.biology ?? [];
  Object.assign(first ?? {}, { answer: 0 });
  const user = await open(late);
  await waitFor(() => expect(user.address()).toBe("/review?result=last"));
  expect(getTestHistory()).toMatchObject([{ timeTaken: 60, subjects: [{ correct: 1 }, { correct: 0 }] }]);

  // Starting another test first must not lose these answers either.
  saveActiveTestSession({ ...late, startedAt: "2026-10-06T08:00:00.000Z" });
  expect(decideUnfinishedTest()).toBe("replace");
  expect(getTestHistory()).toHaveLength(2);
});
