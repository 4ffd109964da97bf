import { findByRole, findByText, getAllByRole, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = async (name: string) => userEvent.click(await findByRole(page, "button", { name }));

const row = (id: string, year: string, more = {}) => ({
  id,
  year,
  question_text: `Question ${id}`,
  options: '{"a":"one","b":"two","c":"three","d":"four"}',
  correct_answer: "B",
  explanation: "",
  ...more,
});

async function open(db: object) {
  stored.userStats.write({ subjects: ["Physics"] });
  vi.stubGlobal("vazuzevu", { db: { init: async () => {}, ...db } });
  vi.resetModules();
  page.replaceChildren();
  await import("./past-papers.ts");
}

test("a year's questions are in printed order, and a click shows the answer", async () => {
  const fifth = {
    options: '{"a":"1","b":"2","c":"3","d":"4","e":"5"}',
    correct_answer: "e",
    explanation: "Count.",
  };
  const rows: Record<string, object[]> = {
    "2020": [row("q2", "2020"), row("q1", "2020", fifth)],
    // The year 2019 has only theory questions, so the question bank returns some of another year.
    "2019": [row("q1", "2020")],
  };
  const call = (method: string, [, year]: string[]) =>
    method === "getAvailableYears" ? ["2020", "2019", "Random", ""] : rows[year ?? ""];
  await open({ call });
  await press("Physics");
  expect(getAllByRole(page, "button").map(({ textContent }) => textContent)).toEqual(["", "2020", "2019"]);
  await press("2020");
  getByText(page, "2 questions — click any question to reveal the answer");
  const [first, second] = getAllByRole(page, "listitem") as [HTMLElement, HTMLElement];
  expect(first).toHaveTextContent("Question q1");
  expect(page).not.toHaveTextContent("Count.");
  await userEvent.click(getByText(first, "5"));
  expect(first).toHaveTextContent("E. 5CorrectExplanationCount.");
  expect(second).not.toHaveTextContent("Correct");
  getByRole(first, "button", { name: "Hide the answer" }).focus();
  await userEvent.keyboard("{Enter}");
  expect(first).not.toHaveTextContent("Correct");

  await press("Back");
  await press("2019");
  getByText(page, "No questions found");
  await press("Back");
  getByText(page, "Pick a year");
  await press("Back");
  getByText(page, "Pick a subject");
});

test("a bank that can't be opened says why", async () => {
  await open({ init: () => Promise.reject(new Error("The disk is full")) });
  await findByText(page, "The disk is full");
});
