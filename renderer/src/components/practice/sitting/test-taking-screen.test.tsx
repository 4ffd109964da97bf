import { setTimeout as wait } from "node:timers/promises";
import { act, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { question, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { Toaster } from "~/components/toaster.tsx";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import {
  getActiveTestSession,
  saveActiveTestSession,
  type TestSession,
} from "~/lib/practice/test-session.ts";
import { TestTakingScreen } from "./test-taking-screen.tsx";

const biology = [
  question("osmosis", null, { explanation: "Water leaves the cells.", image: "leaf.png" }),
  question("leaf", null, { options: ["right", "wrong", "worse", "worst", "fifth"] }),
];

async function sit(session?: TestSession) {
  if (session) saveActiveTestSession(session);
  const { address, unmount } = renderPage(
    <>
      <TestTakingScreen />
      <Toaster />
    </>,
    { path: "/test-taking" },
  );
  await screen.findByRole("heading", { level: 2 });
  return Object.assign(userEvent.setup(), { address, unmount });
}

const chosen = () =>
  screen
    .getAllByRole("radio")
    .filter((option) => option.getAttribute("aria-checked") === "true")
    .map(({ textContent }) => textContent);

test("a whole test is taken with the keyboard", async () => {
  const user = await sit(
    running({ Biology: biology, Physics: [question("light", null, { text: "What is <u>light</u>?" })] }),
  );
  await user.keyboard("bf");
  expect(chosen()).toEqual(["Bwrong"]);
  await user.keyboard("a{ArrowRight}e");
  expect(chosen()).toEqual(["Efifth"]);
  await user.keyboard("n5");
  expect(screen.getByRole("button", { name: "Physics 0/1" })).toHaveAttribute("aria-current", "true");
  expect(screen.getByText("What is “light”?")).toHaveRole("status");

  await user.keyboard("{Control>}{Enter}{/Control}");
  const asked = screen.getByRole("dialog", { name: "Submit this test?" });
  expect(asked).toHaveTextContent(
    "1 of 3 questions are unanswered. Blank answers score zero. 1 question is flagged. The clock keeps running until you submit.",
  );
  await user.click(within(asked).getByRole("button", { name: "Review flagged" }));
  expect(chosen()).toEqual(["Aright"]);
  await user.keyboard("{Control>}{Enter}{/Control}{Enter}");
  await waitFor(() => expect(user.address()).toBe("/review?result=last"));
  expect(getTestHistory()).toMatchObject([{ subjects: [{ correct: 1, wrong: 1 }, { unanswered: 1 }] }]);
});

test("with corrections an answer is marked and explained at once, and is final", async () => {
  const user = await sit(running({ Biology: biology }, { instantCorrections: true, untimed: true }));
  await user.click(screen.getByRole("radio", { name: /worse/ }));
  expect(screen.getByText(/^Not quite\./)).toHaveTextContent("The answer is A.");
  expect(screen.getByText("Water leaves the cells.")).toBeVisible();
  await user.keyboard("a");
  expect(chosen()).toEqual(["CworseYour answer, incorrect"]);
  expect(screen.getByRole("button", { name: "Question 1, current" })).toBeVisible();
  await user.keyboard("n");
  expect(screen.getByRole("button", { name: "Question 1, incorrect" })).toBeVisible();
});

test("keys typed into the calculator or a report don't answer questions", async () => {
  const user = await sit(running({ Biology: biology }));
  await user.click(screen.getByRole("button", { name: "Calculator" }));
  const calculator = within(screen.getByRole("dialog", { name: "Calculator" }));
  for (const [keys, shown] of [
    ["2*(3+4)={Backspace}", "1"],
    ["2{Enter}3+4{Enter}", "7"],
    ["*2{Enter}", "14"],
    ["(1+1){Enter}", "2"],
    ["/0={Enter}5", "5"],
  ] as const) {
    await user.keyboard(keys);
    expect(calculator.getByRole("status")).toHaveTextContent(new RegExp(`^${shown}$`));
  }
  await user.click(calculator.getByRole("button", { name: "Clear" }));
  await user.keyboard("7+1{Enter}");
  expect(calculator.getByRole("status")).toHaveTextContent("8");
  act(() => calculator.getByRole("button", { name: "Close calculator" }).focus());
  await user.keyboard("{Enter}");
  expect(screen.queryByRole("dialog", { name: "Calculator" })).toBeNull();
  await user.click(screen.getByRole("button", { name: "Report a problem with this question" }));
  const report = screen.getByRole("dialog", { name: "Report this question" });
  await user.click(within(report).getByRole("radio", { name: "Something else" }));
  expect(within(report).getByRole("button", { name: "Send report" })).toBeDisabled();
  await user.keyboard("n");
  // Simulates a pressed button that becomes disabled: the focus moves to the page.
  act(() => (document.activeElement as HTMLElement).blur());
  await user.keyboard("nb");
  await user.type(within(report).getByRole("textbox", { name: "Describe the problem" }), "abc");
  await user.click(within(report).getByRole("button", { name: "Send report" }));
  expect(await screen.findByText("Saved. We'll send your report when you're back online.")).toBeVisible();
  expect(screen.getByRole("heading", { name: "Question 1 of 2" })).toBeVisible();
  expect(chosen()).toEqual([]);
});

test("a test that the student leaves keeps its position and answers, and its clock stops", async () => {
  const user = await sit(running({ Biology: biology }));
  await user.keyboard("nc");
  await user.click(screen.getByRole("button", { name: /^Save and exit/ }));
  await waitFor(() => expect(user.address()).toBe("/tests"));
  expect(getActiveTestSession()).toMatchObject({
    progressState: { subIdx: 0, qIdx: 1 },
    run: { questions: { biology: [{ answer: null }, { answer: 2 }] } },
  });
  user.unmount();
  // The time runs out at the next tick.
  const awake = performance.now.bind(performance);
  vi.spyOn(performance, "now").mockImplementation(() => awake() + 80_000);
  await wait(600);
  expect(getTestHistory()).toEqual([]);
});

test("without a test the student is shown the way to one", async () => {
  await sit();
  expect(screen.getByRole("heading", { name: "There is no test in progress." })).toBeVisible();
  expect(screen.getByRole("link", { name: "Go to Tests" })).toHaveAttribute("href", "/tests");
});
