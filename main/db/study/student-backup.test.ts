import { expect, test } from "vitest";
import { openQuestionBank } from "../connection.ts";
import { learningEvents, studentStats, testSessions } from "../schema.ts";
import { restoreStudentRows } from "./student-backup.ts";

test("a number too large for JavaScript loses its value, but the row is kept", () => {
  const bank = openQuestionBank(":memory:");
  const tooLarge = 2 ** 60;
  const event = { id: "e1", student_id: "s", item_id: "q1", skill_ids: "[]", difficulty: 1, correct: 1 };
  restoreStudentRows(
    bank,
    {
      test_sessions: [{ id: "t1", subject: "Biology", score: tooLarge, total: 5 }],
      learning_events: [{ ...event, timestamp: String(tooLarge) }],
      student_stats: [{ streak: tooLarge, questions_solved: 7 }],
    },
    new Date("2026-10-05T21:00:00.000Z"),
  );
  expect(bank.select().from(testSessions).all()).toMatchObject([{ id: "t1", score: null, total: 5 }]);
  expect(bank.select().from(learningEvents).all()).toMatchObject([{ id: "e1", timestamp: 0 }]);
  expect(bank.select().from(studentStats).all()).toMatchObject([{ streak: 0, questionsSolved: 7 }]);
});
