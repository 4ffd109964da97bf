import { expect, test } from "vitest";
import { DAY_MS } from "./calendar-days.ts";
import { applyEvent, decayTheta, predictedRecall, projectMastery, subjectReadiness } from "./mastery.ts";

const noon = Date.parse("2026-03-02T12:00:00Z");
const answer = (correct: boolean, timestamp = noon) => ({ correct, difficulty: 0, timestamp });

test.each([
  ["right", answer(true), 1, -1.856911, 1.857317],
  ["right with help", answer(true), 0.4, -2.542764, 1.342927],
  ["wrong", answer(false), 1, -3.056911, 0.5],
])("the first answer is %s", (_how, event, weight, theta, halfLife) => {
  const state = applyEvent(undefined, event, weight);
  expect(state.theta).toBeCloseTo(theta, 6);
  expect(state.halfLife).toBeCloseTo(halfLife, 6);
});

test("a skill is half forgotten after one half-life, and a wrong clock forgets nothing", () => {
  const seen = { theta: -1, halfLife: 1, lastSeen: noon, attempts: 3 };
  expect(decayTheta(seen, noon + DAY_MS)).toBe(-2);
  expect(decayTheta(seen, noon - DAY_MS)).toBe(-1);
});

test("the log is replayed in order of time, whatever order it arrives in", () => {
  const later = { ...answer(false, noon + DAY_MS), skillIds: ["cells"] };
  const earlier = { ...answer(true), skillIds: ["cells", "genes"] };
  const mastery = projectMastery([later, earlier]);
  expect(mastery.get("cells")).toEqual(applyEvent(applyEvent(undefined, earlier), later));
  expect(mastery.get("genes")?.attempts).toBe(1);
});

test("skills never seen pull a subject's readiness down", () => {
  const mastery = projectMastery([{ ...answer(true), skillIds: ["cells"] }]);
  const seen = predictedRecall(mastery.get("cells") as never, noon);
  expect(subjectReadiness(["cells", "genes"], mastery, noon)).toBeCloseTo((seen + 0.047426) / 2, 6);
  expect(subjectReadiness([], mastery, noon)).toBe(0);
});
