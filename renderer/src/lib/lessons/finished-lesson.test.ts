import { expect, test } from "vitest";
import { stored } from "../storage/stored.ts";
import { keepFinished, type PlayedLesson, summaryOf } from "./finished-lesson.ts";
import type { LessonItem } from "./item-kinds.ts";
import { nextLessonAfter, upNextIn } from "./lesson-order.ts";
import { getLessonPosition, saveLessonPosition } from "./lesson-positions.ts";

const lesson = (id: string, items: LessonItem[] = []): PlayedLesson => ({
  id,
  subject: "english-language",
  level: "SS1",
  title: "Verbs & nouns",
  sortOrder: 0,
  items,
});
const item = (kind: number, ...skillIds: string[]) => ({ skillIds, content: { kind } });

test("only questions count, not explanations or skipped activities", () => {
  const played = lesson("verbs", [item(1), item(5, "tenses", "verbs"), item(11, "verbs"), item(29)]);
  const results = [{ correct: true }, { correct: true }, { correct: false }, { correct: true }];
  expect(summaryOf(played, results, 0.4, "English Language")).toEqual({
    title: "Verbs & nouns",
    subtitle: "English Language",
    correct: 1,
    graded: 2,
    seconds: 1,
    practiseHref: "/test-setup?subject=English%20Language&skill=tenses&topic=Verbs%20%26%20nouns",
  });
  expect(summaryOf(lesson("intro", [item(1)]), [{ correct: true }], 90, "").practiseHref).toBeUndefined();
});

test("a finished lesson ticks the plan's tasks for its subject, which name it as the student does", () => {
  const task = { title: "Practise", priority: "med", dueDate: "2026-10-05", source: "auto" } as const;
  stored.studyTasks.write(
    ["Use of English", "Physics"].map((subject) => ({
      ...task,
      id: subject,
      subject,
      kind: "practice",
      completed: false,
      createdAt: 0,
    })),
  );
  stored.userStats.write({ subjects: ["Physics", "Use of English"] });
  saveLessonPosition("verbs", 1, [], 2);
  keepFinished(lesson("verbs", [item(5, "verbs")]), [{ correct: true }], "Physics");
  keepFinished(lesson("verbs"), [], "Physics");

  expect(stored.studyTasks.read().map(({ completed }) => completed)).toEqual([true, false]);
  expect(stored.completedLessons.read()).toEqual(["verbs"]);
  expect(getLessonPosition("verbs", 2)).toBeNull();
});

test("started lessons come first; after a lesson, the next unfinished one is offered", () => {
  const groups = [
    { title: "One", lessons: [lesson("a"), lesson("b")] },
    { title: "Two", lessons: [lesson("c"), lesson("d")] },
  ];
  const next = (after: string, ...done: string[]) => nextLessonAfter(after, groups, new Set(done))?.id;
  expect([next("b", "b", "c"), next("d", "d"), next("elsewhere"), next("a", "b", "c", "d")]).toEqual([
    "d",
    "a",
    "a",
    undefined,
  ]);
  const upNext = (...done: string[]) => upNextIn(groups, new Set(done), { c: {} })?.id;
  expect([upNext(), upNext("c"), upNext("a", "b", "c", "d")]).toEqual(["c", "a", undefined]);
});
