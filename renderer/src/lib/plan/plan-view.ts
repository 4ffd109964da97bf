import { addDays, parseDay } from "#common/calendar-days.ts";
import { britishDate } from "#common/dates-and-numbers.ts";
import { type StudyTask, sortDayTasks } from "./study-tasks.ts";

export const PRIORITY_LABELS = { high: "High", med: "Medium", low: "Low" };

/** "45 min", "2 h", "1 h 30 min". */
export function formatMinutes(minutes: number) {
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  return [hours > 0 && `${hours} h`, (rest > 0 || hours === 0) && `${rest} min`].filter(Boolean).join(" ");
}

/** "Today", "Tomorrow", "Friday 25 Dec". */
export function dayLabel(day: string, today: string) {
  if (day === today) return "Today";
  if (day === addDays(today, 1)) return "Tomorrow";
  return weekdayAndDay(parseDay(day));
}

export const weekdayAndDay = (moment: Date) =>
  britishDate(moment, { weekday: "long", day: "numeric", month: "short" }).replace(",", "");

export type PlanView = "day" | "ahead" | "done";

/** Returns the tasks of a view, in display order. */
export function tasksIn(view: PlanView, tasks: StudyTask[], day: string, today: string) {
  if (view === "day") return sortDayTasks(tasks.filter(({ dueDate }) => dueDate === day));
  if (view === "ahead") return comingUp(tasks, today);
  return tasks
    .filter(({ completed }) => completed)
    .sort((one, other) => (other.completedAt ?? 0) - (one.completedAt ?? 0));
}

/** Returns open tasks after today, the next one first. */
export const comingUp = (tasks: StudyTask[], today: string) =>
  tasks
    .filter(({ completed, dueDate }) => !completed && dueDate > today)
    .sort((one, other) => one.dueDate.localeCompare(other.dueDate));

interface TaskChange {
  title: string;
  day: string;
  minutes: string;
}

/** Returns the first mistake in an edited task, keyed by its field, or null. */
export function mistakeIn({ title, day, minutes }: TaskChange, today: string): Partial<TaskChange> | null {
  const asked = Number.parseFloat(minutes);
  if (!title.trim()) return { title: "A task needs a title." };
  if (!/^\d{4}-\d{2}-\d{2}$/.test(day)) return { day: "Pick a date." };
  if (day < today) return { day: "Pick today or a later day." };
  return asked >= 5 && asked <= 480 ? null : { minutes: "Time should be between 5 and 480 minutes." };
}
