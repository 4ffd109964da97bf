import { loadTasks, type StudyTask, saveTasks } from "./study-tasks.ts";

/** Work that the student has just finished. */
export interface CompletionSignal {
  subject: string;
  skillIds: string[];
  via: "flashcards" | "lesson" | "test" | "note" | "video";
}

export const recordFlashcardSession = (subject: string) =>
  markMatchingTasks({ subject, skillIds: [], via: "flashcards" });

export const recordLessonCompleted = (subject: string, skillId?: string) =>
  markMatchingTasks({ subject, skillIds: skillId ? [skillId] : [], via: "lesson" });

export const recordReadingCompleted = (subject: string, via: "note" | "video", skillId?: string) =>
  markMatchingTasks({ subject, skillIds: skillId ? [skillId] : [], via });

export const recordTestCompleted = (subject: string, skillIds: string[] = []) =>
  markMatchingTasks({ subject, skillIds, via: "test" });

/** Completes the task for a full timed paper, which belongs to no subject. */
export const recordMockCompleted = () =>
  complete((task) => task.source === "auto" && task.kind === "exam" && !task.completed);

const markMatchingTasks = (signal: CompletionSignal) => complete((task) => isDoneBy(signal, task));

function complete(isDone: (task: StudyTask) => boolean) {
  const tasks = loadTasks();
  if (!tasks.some(isDone)) return;
  const done = { completed: true, completedAt: Date.now() };
  saveTasks(tasks.map((task) => (isDone(task) ? { ...task, ...done } : task)));
}

/** Only automatic tasks are completed by studying; the student ticks manual ones. */
function isDoneBy({ subject, skillIds, via }: CompletionSignal, task: StudyTask) {
  if (task.completed || task.source !== "auto") return false;
  if (task.skillId) return skillIds.includes(task.skillId);
  if (!task.subject || task.subject !== subject) return false;
  return task.kind === "flashcards" ? via === "flashcards" : task.kind === "practice" && via !== "video";
}
