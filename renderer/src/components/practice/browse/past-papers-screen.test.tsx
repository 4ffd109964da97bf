import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { storedQuestionToRow } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { PastPapersScreen } from "./past-papers-screen.tsx";

const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

beforeEach(() => {
  stored.userStats.write({ subjects: ["Physics"] });
  const rows = ["2019", "2018"].map((year) =>
    storedQuestionToRow(
      question(`of ${year}`, null, { year, explanation: year === "2019" ? "Sound needs air." : "" }),
      "physics",
    ),
  );
  vi.stubGlobal("vazuzevu", {
    query: {
      getAvailableYears: async () => ["2020", "2019", "2018", ""],
      getPracticeQuestions: async () => rows,
    },
  });
});

test("a year's questions hide their answers until the student asks for them", async () => {
  const { address } = renderPage(<PastPapersScreen given="" />);
  await press("Physics");
  await userEvent.click(await screen.findByRole("button", { name: "2019" }));
  expect(await screen.findByText("Question of 2019")).toBeVisible();
  expect(screen.queryByText("Question of 2018")).toBeNull();
  expect(screen.queryByText("Correct answer")).toBeNull();
  await press("Show the answer");
  expect(screen.getByText("Correct answer")).toBeVisible();
  expect(screen.getByText("Sound needs air.")).toBeVisible();
  // Explanations refer to the letter of the right option, so it isn't only for screen readers.
  expect(screen.getByText("A").closest(".sr-only")).toBeNull();

  await press("Back");
  await userEvent.click(await screen.findByRole("button", { name: "2018" }));
  await userEvent.click(await screen.findByRole("button", { name: "Show the answer" }));
  expect(screen.getByText("Correct answer")).toBeVisible();
  expect(screen.queryByText(/explanation/)).toBeNull();

  await press("Back");
  await userEvent.click(await screen.findByRole("button", { name: "2020" }));
  expect(await screen.findByRole("heading", { name: "No questions found" })).toBeVisible();
  for (const heading of ["Physics", "Past Papers"]) {
    await press("Back");
    expect(screen.getByRole("heading", { level: 1, name: heading })).toBeVisible();
  }
  await press("Back");
  expect(address()).toBe("/tests");
});

test("after a choice with the keyboard, the focus is on the heading", async () => {
  renderPage(<PastPapersScreen given="" />);
  for (const name of ["Physics", "2019"]) {
    (await screen.findByRole("button", { name })).focus();
    await userEvent.keyboard("{Enter}");
    await waitFor(() => expect(screen.getByRole("heading", { level: 1, name: "Physics" })).toHaveFocus());
  }
});
