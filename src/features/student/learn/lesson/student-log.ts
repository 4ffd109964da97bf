import type { LessonItem } from "~/lib/lessons/item-kinds.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { stored } from "~/lib/storage/stored.ts";
import { db } from "../../../../core/db/db.ts";
import { MasteryEngine } from "../../../../core/learn/masteryEngine.ts";
import { SkillCrosswalk } from "../../../../core/learn/skill-crosswalk.ts";

/** Opened while the first item is read. What waits for it runs in the order in which it was asked for. */
const isOpen = db.init().then(
  () => true,
  (failure) => {
    console.warn("[Lesson] DB unavailable — events will not persist", failure);
    return false;
  },
);

/** Tells the learner model how one item went. The lesson goes on, whatever becomes of it. */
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

/** What the student can do, by the question bank's skill ids; nothing when the bank can't tell. */
export async function readMastery() {
  if (!(await isOpen)) return undefined;
  try {
    return MasteryEngine.projectMastery(db.getLearningEvents(studentId(), SkillCrosswalk.map));
  } catch {
    return undefined;
  }
}

function studentId() {
  const user = stored.user.read();
  return String(user?.email || user?.id || "local-student");
}
