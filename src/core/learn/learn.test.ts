import { expect, test } from "vitest";
import modules from "../../../content/legacy/modules.json";
import { LearnTypes } from "./learn-types.ts";
import { MasteryEngine, type SkillNode } from "./masteryEngine.ts";
import { SkillCrosswalk } from "./skill-crosswalk.ts";

const noon = Date.parse("2026-03-02T12:00:00Z");
const skill = (id: string, prerequisites: string[] = [], examWeight = 0.5): SkillNode => ({
  id,
  subject: "Biology",
  level: "SS2",
  title: id,
  prerequisites,
  examWeight,
});
const known = (theta: number) => ({ theta, halfLife: 10, lastSeen: noon, attempts: 5 });
const event = (id: string, timestamp: number) => ({
  id,
  timestamp,
  studentId: "ada",
  itemId: "i",
  skillIds: [],
  difficulty: 0,
  correct: true,
});

test("all items but overviews, definitions and blurred pictures are graded", () => {
  expect(LearnTypes.TEACHING_KINDS).toEqual([1, 2, 6]);
  expect([1, 2, 6, 3, 12, undefined].map(LearnTypes.isGradedKind)).toEqual([
    false,
    false,
    false,
    true,
    true,
    true,
  ]);
});

test("every skill of the built-in lessons is mapped to one of the question bank", () => {
  const taught = Object.values(modules).flatMap((units) =>
    units.flatMap(({ lessons }) => lessons.flatMap(({ skillIds }) => skillIds)),
  );
  expect(new Set(taught)).toEqual(new Set(Object.keys(SkillCrosswalk.table)));
  expect(["bio.genetics.alleles", "a85834bf6724ec26", "toString"].map(SkillCrosswalk.map)).toEqual([
    "a85834bf6724ec26",
    "a85834bf6724ec26",
    "toString",
  ]);
});

test("if two logs contain the same event, the second log's is kept", () => {
  const merged = MasteryEngine.mergeLogs([event("1", 5)], [event("1", 3), event("2", 4)]);
  expect(merged.map(({ id, timestamp }) => [id, timestamp])).toEqual([
    ["1", 3],
    ["2", 4],
  ]);
});

test("skills to study next are unlocked or due, and rank higher the more the examination asks them", () => {
  const mastery = new Map([["genes", known(1)]]);
  const skills = [
    skill("cells", [], 0.2),
    skill("crosses", ["genes"], 0.9),
    skill("trees", ["cells"]),
    skill("genes"),
  ];
  const ranked = MasteryEngine.prioritizeSkills(skills, mastery, 45, noon);
  expect(ranked.map(({ skill }) => skill.id)).toEqual(["crosses", "genes", "cells"]);
  expect(ranked.at(-1)?.priority).toBeCloseTo(0.2 ** 1.5 * 4.3 * 0.15, 9);
  expect([120, 45, 0, -3].map(MasteryEngine.examUrgency)).toEqual([0, 0.5, 1, 1]);
});

test("readiness is weighted by the examination, and a skill that was never practised is the weakest", () => {
  const mastery = new Map([["genes", known(0)]]);
  const skills = [skill("genes", [], 0.75), skill("cells", [], 0.25), skill("trees")];
  const { subjectReadiness, weakestSkill } = MasteryEngine;
  expect(subjectReadiness(skills.slice(0, 2), mastery, noon)).toBeCloseTo(0.375 + 0.25 * 0.047426, 6);
  expect([subjectReadiness([], mastery, noon), subjectReadiness([skill("x", [], 0)], mastery, noon)]).toEqual(
    [0, 0],
  );
  expect(weakestSkill(skills, mastery, noon)?.id).toBe("cells");
  expect(weakestSkill([], mastery, noon)).toBeUndefined();
});
