import { findByRole, findByText, getAllByRole, getByRole, queryByText, within } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import { moveTopic, resetBoard } from "./kwl-board.ts";

const bundles: Record<string, () => Promise<object>> = {};

beforeEach(async () => {
  vi.resetModules();
  document.body.replaceChildren();
  for (const name of Object.keys(bundles)) delete bundles[name];
  vi.doMock("../../../../core/services/subject-package.ts", () => ({
    shippedBundle: async (slug: string) => ({ bundle: (await bundles[slug]?.()) ?? {} }),
  }));
  stored.userStats.write({ subjects: ["Biology", "Physics"] });
});

async function open(bank: object = {}) {
  const { db } = await import("../../../../core/db/db.ts");
  vi.spyOn(db, "init").mockResolvedValue();
  vi.spyOn(db, "getSyllabus").mockReturnValue([]);
  for (const [method, answer] of Object.entries(bank)) vi.spyOn(db, method as "init").mockReturnValue(answer);
  await import("./level-checker.ts");
}
const syllabus = (...topics: string[]) => ({ syllabus: topics.map((topic) => ({ topic, part: "Part A" })) });
const column = async (title: string) => {
  const heading = await findByRole(document.body, "heading", { name: new RegExp(`^${title}`) });
  return heading.closest("section") as HTMLElement;
};
const topicsIn = async (title: string) =>
  within(await column(title))
    .queryAllByRole("heading", { level: 3 })
    .map(({ textContent }) => textContent?.replace(/^\S+ /, ""));

test("if the shipped bundle lists no topics, they come from the question bank's syllabus", async () => {
  await open({ getSyllabus: syllabus("Cells", "Genes").syllabus });
  expect(await topicsIn("Know")).toEqual(["Cells", "Genes"]);
  expect(stored.topicBoard("biology").read()).toBeNull();
});

test("a sorted topic stays where it was put, and new ones join what is known", async () => {
  bundles.biology = async () => syllabus("Cells", "Genes", "Ecology");
  stored.topicBoard("biology").write({ know: ["Genes"], dontKnow: ["Evolution"], mastered: [] });
  await open();
  expect(await topicsIn("Know")).toEqual(["Genes", "Cells", "Ecology"]);
  await userEvent.click(getAllByRole(document.body, "button", { name: "⭐ Mastered" })[0] as HTMLElement);
  expect(await topicsIn("Mastered")).toEqual(["Genes"]);
  expect(stored.topicBoard("biology").read()).toEqual({
    know: ["Cells", "Ecology"],
    dontKnow: ["Evolution"],
    mastered: ["Genes"],
  });
});

test("a subject that loads after the student has chosen another one is ignored", async () => {
  let arrive = (_bundle: object) => {};
  bundles.biology = () => new Promise((settle) => (arrive = settle));
  bundles.physics = async () => syllabus("Waves");
  await open();
  await userEvent.selectOptions(getByRole(document.body, "combobox"), "Physics");
  await findByText(document.body, /Waves/);
  arrive(syllabus("Cells"));
  await new Promise((settle) => setTimeout(settle));
  expect(queryByText(document.body, /Cells/)).toBeNull();
});

test("a topic without questions says so and starts no test", async () => {
  bundles.biology = async () => syllabus("Cells");
  await open({ searchQuestions: [] });
  await userEvent.click(await findByRole(document.body, "button", { name: "▶ Practice" }));
  await findByText(document.body, "No questions found for this topic yet.");
  expect(stored.activeTest.read()).toBeNull();
});

test("a topic moves to the end of its column, and a reset keeps the order of the columns", () => {
  const board = { know: ["a", "b", "a"], dontKnow: ["c"], mastered: ["d"] };
  expect(moveTopic(board, "a", "know").know).toEqual(["b", "a"]);
  expect(resetBoard(board)).toEqual({ know: ["a", "b", "a", "c", "d"], dontKnow: [], mastered: [] });
});

test("questions come from the shipped bundle if the question bank can't be read", async () => {
  const question = { questionText: "What are CELLS?", options: { a: "Units" }, correctAnswer: "a" };
  bundles.biology = async () => ({
    questions: [
      { id: "q1", ...question },
      { id: "q2", ...question, questionType: "theory" },
      { id: "q3", ...question, correctAnswer: "" },
    ],
  });
  const { db } = await import("../../../../core/db/db.ts");
  vi.spyOn(db, "init").mockRejectedValue(new Error("no bank"));
  const { questionsAbout } = await import("./topics.ts");
  expect(await questionsAbout("Biology", "cells")).toMatchObject([
    { id: "q1", questionText: "What are CELLS?", options: '{"a":"Units"}', correctAnswer: "a" },
  ]);
});
