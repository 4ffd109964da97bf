import { localDayIso } from "#common/calendar-days.ts";
import { stored } from "../storage/stored.ts";

export interface StudyTask {
  /** Unique in the list: the XP ledger pays once for each id. */
  id: string;
  title: string;
  /** As the student's subject list names it; null for manual tasks and the mock examination. */
  subject: string | null;
  priority: "high" | "med" | "low";
  /** Local day, "YYYY-MM-DD". */
  dueDate: string;
  completed: boolean;
  completedAt?: number | null;
  source: "auto" | "manual";
  kind?: "exam" | "flashcards" | "practice";
  /** Automatic tasks only: what was proposed, as "kind:subject:reference" in lower case. */
  signature?: string;
  skillId?: string | null;
  estimatedMins?: number;
  reason?: string;
  createdAt: number;
  /** The student moved or changed the task, so the plan leaves it alone. */
  edited?: boolean;
}

/** Minutes that a task is planned for, by the kind of work. */
export const ESTIMATE = {
  revise: 20,
  study: 30,
  drill: 25,
  flashcards: 10,
  practice: 30,
  exam: 120,
  manual: 20,
};

export const loadTasks = () => stored.studyTasks.read();

/** False when the storage is full; the list then stays as it was. */
export const saveTasks = (tasks: StudyTask[]) => stored.studyTasks.write(tasks);

/** One that the student writes down. */
export const manualTask = (title: string, day: string, now: number): StudyTask => ({
  id: `manual-${now}`,
  title,
  subject: null,
  priority: "med",
  dueDate: day,
  completed: false,
  source: "manual",
  createdAt: now,
  estimatedMins: ESTIMATE.manual,
});

/** What is left first, and the most important of it at the top. */
export const sortDayTasks = (tasks: StudyTask[]) =>
  tasks.toSorted(
    (one, other) =>
      Number(one.completed) - Number(other.completed) || RANK[one.priority] - RANK[other.priority],
  );

export const tasksDueToday = (tasks: StudyTask[], now = new Date()) =>
  tasks.filter(({ dueDate }) => dueDate === localDayIso(now));

/** What the student is asked to do: one of the keys of `ESTIMATE`, or nothing for a manual task. */
export const workOf = ({ signature, kind }: StudyTask) => signature?.split(":")[0] ?? kind;

export function estimateMins(task: StudyTask) {
  if (task.estimatedMins && task.estimatedMins > 0) return task.estimatedMins;
  const known = [workOf(task), task.kind].find((work) => work && Object.hasOwn(ESTIMATE, work));
  return ESTIMATE[(known ?? "manual") as keyof typeof ESTIMATE];
}

const RANK = { high: 0, med: 1, low: 2 };
