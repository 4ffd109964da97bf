import { DAY_MS } from "#common/calendar-days.ts";
import { britishDate } from "#common/dates-and-numbers.ts";
import { percentOf } from "#common/percent-of.ts";
import { DUE_CARDS } from "~/lib/flashcards/decks.ts";
import type { ExamInfo } from "~/lib/plan/exam-info.ts";
import type { DueCards } from "~/lib/plan/refresh-plan.ts";
import type { StudyTask } from "~/lib/plan/study-tasks.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, icon } from "../../../../core/element.ts";
import { figures } from "../../../../shared/components/ui/figures.ts";
import { priorityDot } from "./task-list.ts";

const SOON_DAYS = 30;
const MAX_SUBJECTS = 4;
const MAX_PRIORITIES = 5;

/** Shows the tasks completed in the last seven days, the pending ones and the overall completion. */
export function studyStats(tasks: StudyTask[], now: number) {
  const done = tasks.filter(({ completed }) => completed);
  const lately = done.filter(({ completedAt }) => completedAt && completedAt > now - 7 * DAY_MS);
  const share = percentOf(done.length, tasks.length);
  return figures(
    ["This Week", lately.length],
    ["Pending", tasks.length - done.length],
    ["Overall Completion", `${share}%`],
  );
}

export function examCard(exam: ExamInfo | null) {
  if (!exam) return el("p", { className: "note" }, "No exam set — add one from Home.");
  const day = britishDate(new Date(exam.date), { day: "numeric", month: "short", year: "numeric" });
  return el(
    "div",
    { className: exam.days <= SOON_DAYS ? "line exam soon" : "line exam" },
    icon("calendar"),
    el(
      "p",
      { className: "grow" },
      el("b", { className: "strong" }, exam.name),
      el("span", { className: "note" }, day),
    ),
    el("p", { className: "note" }, el("b", { className: "figure" }, Math.max(0, exam.days)), " days"),
  );
}

export function dueCardsList(due: DueCards) {
  if (due.length === 0) return el("li", { className: "note" }, "All caught up — nothing due.");
  return due
    .slice(0, MAX_SUBJECTS)
    .map(({ subject, due }) =>
      el(
        "li",
        {},
        el(
          "a",
          { className: "line", href: addressOf("flashcards", { subject, deck: DUE_CARDS }) },
          el("span", { className: "grow" }, subject),
          el("b", { className: "strong" }, due),
        ),
      ),
    );
}

/** High-priority tasks of all days. Choosing one opens its day. */
export function priorityList(tasks: StudyTask[], onChoose: (task: StudyTask) => void) {
  const dayOf = ({ dueDate = "" }: Partial<StudyTask>) => dueDate;
  const urgent = tasks
    .filter(({ completed, priority }) => !completed && priority === "high")
    .sort((one, other) => dayOf(one).localeCompare(dayOf(other)));
  if (urgent.length === 0) return el("li", { className: "note" }, "No high-priority tasks pending.");
  return urgent
    .slice(0, MAX_PRIORITIES)
    .map((task) =>
      el(
        "li",
        {},
        el(
          "button",
          { name: `priority-${task.id}`, className: "line", onclick: () => onChoose(task) },
          priorityDot(task),
          task.title,
        ),
      ),
    );
}
