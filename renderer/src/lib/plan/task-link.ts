import { pathTo } from "../navigation/pages.ts";
import { type StudyTask, workOf } from "./study-tasks.ts";

/** The page on which the task is done; manual tasks have none. */
export function taskLink(task: StudyTask) {
  const work = workOf(task);
  const { subject, skillId } = task;
  if (work === "exam") return pathTo("mock");
  if (work === "flashcards") return pathTo("flashcards", { subject });
  if (!subject) return null;
  if (!skillId) return pathTo("test-setup", { subject });
  return pathTo("test-setup", { subject, skill: skillId, topic: topicOf(task.title) });
}

/** "Practise Algebra: 20 questions" is about "Algebra". */
const topicOf = (title: string) =>
  title
    .replace(/^(study|revise|practise|practice)\s+/i, "")
    .replace(/:\s*\d+\s*questions\s*$/i, "")
    .trim();
