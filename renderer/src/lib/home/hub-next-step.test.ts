import { expect, test } from "vitest";
import { question, result, running } from "#tests/data.ts";
import { chooseHubStep } from "./hub-next-step.ts";

const now = Date.parse("2026-03-12T12:00:00Z");
const quiet = { activeTest: null, subjects: ["Biology"], history: [], isOver: false, now };
const missed = (time: string) =>
  result(time, { Biology: [question("a", 0), question("b", 1), question("c", null)] });

test.each([
  [
    "the test in progress",
    { activeTest: running({ Biology: [question("a", null), question("b", null)] }), subjects: [] },
    { title: "Biology", body: "2 questions waiting.", route: "/test-taking" },
  ],
  ["a first subject", { subjects: [] }, { title: "Choose your subjects" }],
  [
    "last week's mistakes",
    { history: [missed("2026-03-05T12:00:00Z")] },
    { title: "Review Biology", body: "2 questions to put right." },
  ],
  ["a paper after older ones", { history: [missed("2026-03-04T11:00:00Z")] }, { title: "Sit a paper" }],
  [
    "a paper after a faultless test",
    { history: [result("2026-03-12T11:00:00Z", { Biology: [question("a", 0)] })] },
    { body: "Your last was Biology." },
  ],
  ["a first paper", {}, { title: "Sit your first paper" }],
])("the profile suggests %s", (_what, facts, step) => {
  expect(chooseHubStep({ ...quiet, ...facts })).toMatchObject(step);
});

test("a paper in progress is suggested by its name", () => {
  const source = { kind: "paper", examBody: "jamb", year: "2024", title: "Paper 1" } as never;
  const activeTest = running({ Biology: [question("a", 0), question("b", null)] }, { source });
  expect(chooseHubStep({ ...quiet, activeTest })).toMatchObject({
    title: "JAMB 2024 Paper 1",
    body: "1 of 2 answered. Carry on.",
  });
});
