import { expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { FIRST_VIEW, type HistoryColumn, resultsIn, sortedBy, timeInWords } from "./history-table.ts";

const taken = (day: number, name: string, answers: (number | null)[], mode: string, timeTaken?: number) => ({
  ...result(`2026-10-0${day}`, { [name]: answers.map((answer, at) => question(`${at}`, answer)) }, mode),
  timeTaken: timeTaken as number,
});
const history = [
  taken(3, "Biology", [0, 1], "exam", 300),
  taken(2, "Biology", [0, 0], "practice"),
  taken(1, "Physics", [1, 1, 1], "exam", 60),
];
const days = (view = FIRST_VIEW) =>
  resultsIn(view, history).map(({ timestamp }) => Number(timestamp.slice(8, 10)));

test.each<[HistoryColumn, number[]]>([
  ["questions", [1, 3, 2]],
  ["time", [3, 1, 2]],
  ["score", [2, 3, 1]],
])(
  "%s: the first click sorts the highest value first, the second one reverses the order",
  (column, expected) => {
    const once = sortedBy(FIRST_VIEW, column);
    expect(days(once)).toEqual(expected);
    // Results with the same value stay newest first.
    const turned = column === "questions" ? [3, 2, 1] : expected.toReversed();
    expect(days(sortedBy(once, column))).toEqual(turned);
  },
);

test("subject and mode narrow the list together", () => {
  expect(days({ ...FIRST_VIEW, subject: " BIO " })).toEqual([3, 2]);
  expect(days({ ...FIRST_VIEW, subject: "bio", mode: "exam" })).toEqual([3]);
});

test.each([
  [60, "1m"],
  [45, "45s"],
  [125, "2m 5s"],
  [119.6, "2m"],
  [0, "—"],
  [-5, "—"],
  [undefined, "—"],
])("%s seconds read “%s”", (seconds, words) => {
  expect(timeInWords(seconds)).toBe(words);
});
