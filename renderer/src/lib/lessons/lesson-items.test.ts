import { expect, test } from "vitest";
import { interactionFor, isTeaching, optionsOf, promptOf } from "./item-kinds.ts";
import { getLessonPosition, inProgressLessons, saveLessonPosition } from "./lesson-positions.ts";

test("an unknown activity type is unsupported, not shown as a lesson", () => {
  expect([interactionFor(6), interactionFor(12), interactionFor(29), interactionFor(undefined)]).toEqual([
    "teach",
    "hotspot",
    "unsupported",
    "unsupported",
  ]);
  expect([1, 5, 29].map(isTeaching)).toEqual([true, false, false]);
});

test.each([
  [
    "listed options, odd ones and unnamed ones",
    { kind: 8, items: [{ id: "x", label: "Iron", isOdd: true }, null] },
    ["x Iron right", "1  wrong"],
  ],
  ["a fact", { kind: 9, isFact: true }, ["fact Fact right", "myth Myth wrong"]],
  ["a myth with options of its own", { kind: 9, options: [{ text: "Yes" }] }, ["0 Yes wrong"]],
  ["tokens", { kind: 20, tokens: ["He", "go"], correctIndex: 1 }, ["0 He wrong", "1 go right"]],
  ["tokens without a right one", { kind: 20, tokens: ["He"] }, ["0 He wrong"]],
  ["nothing to choose from", { kind: 3 }, []],
])("the choices of an item: %s", (_kind, content, choices) => {
  const read = optionsOf(content).map(
    ({ id, text, correct }) => `${id} ${text} ${correct ? "right" : "wrong"}`,
  );
  expect(read).toEqual(choices);
});

test("the myth is the option with the misconception", () => {
  const [fact, myth] = optionsOf({ kind: 9, isFact: true, misconceptionId: "heavier-falls-faster" });
  expect([fact?.misconceptionId, myth?.misconceptionId]).toEqual([undefined, "heavier-falls-faster"]);
  expect(promptOf({ statement: "Heavy things fall faster." })).toBe("Heavy things fall faster.");
});

test("a lesson continues where the student stopped, unless it has changed or was finished", () => {
  saveLessonPosition("cells", 4, [{ correct: true }], 12);
  expect(getLessonPosition("cells", 12)).toMatchObject({ index: 4, results: [{ correct: true }] });
  expect(getLessonPosition("cells", 13)).toBeNull();
  saveLessonPosition("leaves", 12, [], 12);
  expect(getLessonPosition("leaves", 12)).toBeNull();
  saveLessonPosition("cells", 0, [], 12);
  expect(inProgressLessons()).toEqual({ leaves: { index: 12, total: 12 } });
});
