import type { LessonItem } from "~/lib/lessons/item-kinds.ts";
import { currentStudent } from "~/lib/practice/history/sync-status.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { db } from "../../../../core/db/db.ts";
import { MasteryEngine } from "../../../../core/learn/masteryEngine.ts";
import { SkillCrosswalk } from "../../../../core/learn/skill-crosswalk.ts";

/** The question bank opens while the student reads the first item. */
const isOpen = db.init().then(
  () => true,
  (failure) => {
    console.warn("[Lesson] DB unavailable — events will not persist", failure);
    return false;
  },
);

/** Records an item's result for the learner model. A failure is only logged, so that the lesson can go on. */
export async function recordAnswer({ id = "", skillIds, difficulty = 0 }: LessonItem, result: ItemResult) {
  const event = {
    id: crypto.randomUUID(),
    studentId: studentId(),
    itemId: id,
    skillIds,
    difficulty,
    correct: result.correct,
    timestamp: Date.now(),
    responseTimeMs: result.responseTimeMs,
    chosenOptionId: result.chosenOptionId,
  };
  if (!(await isOpen)) return;
  try {
    db.saveLearningEvent(event);
  } catch (failure) {
    console.warn("[Lesson] An answer was not recorded", failure);
  }
}

/** Returns the student's mastery by skill id, or undefined if the question bank can't be read. */
export async function readMastery() {
  if (!(await isOpen)) return undefined;
  try {
    return MasteryEngine.projectMastery(db.getLearningEvents(studentId(), SkillCrosswalk.map));
  } catch {
    return undefined;
  }
}

function studentId() {
  const student = currentStudent();
  return String(student?.email || student?.id || "local-student");
}
