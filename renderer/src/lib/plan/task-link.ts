import { pathTo } from "../navigation/pages.ts";
import { type StudyTask, workOf } from "./study-tasks.ts";

/** Returns the page on which the task is done, or null for manual tasks. */
export function taskLink(task: StudyTask) {
  const work = workOf(task);
  const { subject, skillId } = task;
  if (work === "exam") return pathTo("mock");
  if (work === "flashcards") return pathTo("flashcards", { subject });
  if (!subject) return null;
  if (!skillId) return pathTo("test-setup", { subject });
  return pathTo("test-setup", { subject, skill: skillId, topic: topicOf(task.title) });
}

/** Returns "Algebra" for "Practise Algebra", and for "Practise Algebra: 20 questions" of older versions. */
const topicOf = (title: string) =>
  title
    .replace(/^(study|revise|practise|practice)\s+/i, "")
    .replace(/:\s*\d+\s*questions\s*$/i, "")
    .trim();
