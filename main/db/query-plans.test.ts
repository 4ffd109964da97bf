import { expect, test } from "vitest";
import type { Queries } from "../contract.ts";
import { bankHandlers } from "./bank-handlers.ts";
import { openQuestionBank, type QuestionBank } from "./connection.ts";

const more: { [Name in keyof Queries]?: unknown[] } = {
  findQuestions: ["mitosis of cells"],
  getCollectionQuestions: [{ examBody: "jamb", year: 2024, novel: "lekki" }],
  getPaperQuestions: [{ examBody: "jamb", year: 2024, paper: 1 }],
  getPracticeQuestions: [2024, 40],
  getQuestionsByTopicTag: [["Cells"], 20],
  getTheoryQuestions: [{ examType: "waec", year: 2024, topic: "Cells" }],
  getTopicQuestions: ["cells", 20],
  searchQuestions: ["mitosis", 20],
};

// With tens of thousands of questions, a query that scans the whole table freezes the window.
test.each(Object.keys(bankHandlers).filter((name) => /^(get|list|count|search|find)/.test(name)))(
  "%s finds its rows through an index",
  (name) => {
    const bank = openQuestionBank(":memory:");
    const statements: string[] = [];
    const prepare = bank.$client.prepare.bind(bank.$client);
    bank.$client.prepare = ((sql: string) => {
      statements.push(sql);
      return prepare(sql);
    }) as typeof prepare;
    const read = bankHandlers[name as keyof typeof bankHandlers] as (
      bank: QuestionBank,
      ...args: unknown[]
    ) => unknown;
    const takesList = name === "getQuestionsById" || name === "findQuestions";
    const first = takesList ? ["english-language"] : "english-language";
    read(bank, first, ...(more[name as keyof Queries] ?? []));

    expect(statements).not.toHaveLength(0);
    for (const sql of statements) {
      const values = Array(sql.split("?").length - 1).fill("1");
      const plan = prepare(`EXPLAIN QUERY PLAN ${sql}`).all(...values) as { detail: string }[];
      const scans = plan
        .map(({ detail }) => detail)
        .filter((step) => /^SCAN (questions|flashcards|\w+_content)$/.test(step));
      expect(scans, sql).toEqual([]);
    }
  },
);
