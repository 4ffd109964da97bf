import { type StudyTask, workOf } from "./study-tasks.ts";

/** The page on which the task is done; manual tasks have none. */
export function taskLink(task: StudyTask) {
  const work = workOf(task);
  const subject = task.subject && encodeURIComponent(task.subject);
  if (work === "exam") return "/mock";
  if (work === "flashcards") return subject ? `/flashcards?subject=${subject}` : "/flashcards";
  if (!subject) return null;
  if (!task.skillId) return `/test-setup?subject=${subject}`;
  const topic = encodeURIComponent(topicOf(task.title));
  return `/test-setup?subject=${subject}&skill=${encodeURIComponent(task.skillId)}&topic=${topic}`;
}

/** "Practise Algebra: 20 questions" is about "Algebra". */
const topicOf = (title: string) =>
  title
    .replace(/^(study|revise|practise|practice)\s+/i, "")
    .replace(/:\s*\d+\s*questions\s*$/i, "")
    .trim();
