import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { TRIAL_FLAG } from "#common/trial.ts";
import { answerRequests } from "#tests/server.ts";
import { Toaster } from "~/components/toaster.tsx";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { ReportQuestionDialog } from "./report-question-dialog.tsx";

test("a late response doesn't close the next report", async () => {
  let arrive = () => {};
  answerRequests(
    () =>
      new Promise((answer) => {
        arrive = () => answer([200]);
      }),
  );
  const onClose = vi.fn();
  const reporting = (question: StoredQuestion | null) => (
    <>
      <ReportQuestionDialog question={question} mode="exam" onClose={onClose} />
      <Toaster />
    </>
  );
  const question = (id: string) => ({ id, options: [], answer: null }) as unknown as StoredQuestion;
  const { rerender } = render(reporting(question("first")));
  await userEvent.click(screen.getByRole("radio", { name: "Typo or formatting" }));
  await userEvent.click(screen.getByRole("button", { name: "Send report" }));
  rerender(reporting(null));
  rerender(reporting(question("second")));
  arrive();
  expect(await screen.findByText("Thanks — our team will check this question.")).toBeVisible();
  expect(onClose).not.toHaveBeenCalled();
});

test("a rejected report can be sent again", async () => {
  const calls = answerRequests(() => [calls.length === 1 ? 400 : 200]);
  const onClose = vi.fn();
  const question = { id: "first", options: [], answer: null } as unknown as StoredQuestion;
  render(<ReportQuestionDialog question={question} mode="exam" onClose={onClose} />);
  await userEvent.click(screen.getByRole("radio", { name: "Typo or formatting" }));
  for (const tries of [1, 2]) {
    await userEvent.click(await screen.findByRole("button", { name: "Send report" }));
    expect(calls).toHaveLength(tries);
  }
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
});

test("a trial says whom to ask, and has no form that nobody reads", () => {
  stored.featureFlags.write({ [TRIAL_FLAG]: true });
  const question = { id: "first", options: [], answer: null } as unknown as StoredQuestion;
  render(<ReportQuestionDialog question={question} mode="exam" onClose={() => {}} />);
  expect(screen.getByText(/ask the person who gave you Vazuzevu, or a teacher/)).toBeVisible();
  expect(screen.queryByRole("button", { name: "Send report" })).toBeNull();
});
