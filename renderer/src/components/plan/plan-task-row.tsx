import clsx from "clsx";
import { Ellipsis } from "lucide-react";
import { addDays } from "#common/calendar-days.ts";
import { Action } from "~/components/action.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { Menu } from "~/components/menu.tsx";
import { dayLabel, formatMinutes, PRIORITY_LABELS } from "~/lib/plan/plan-view.ts";
import { estimateMins, type StudyTask } from "~/lib/plan/study-tasks.ts";
import { taskLink } from "~/lib/plan/task-link.ts";
import { tell } from "~/lib/tell.ts";

interface PlanTaskRowProps {
  task: StudyTask;
  today: string;
  /** Marks the next task, which gets the filled button. */
  isNext: boolean;
  showsDay: boolean;
  onChange: (fields: Partial<StudyTask>) => void;
  onEdit: () => void;
  onDelete: () => void;
}

export function PlanTaskRow({ task, today, isNext, showsDay, onChange, onEdit, onDelete }: PlanTaskRowProps) {
  const { title, priority, completed } = task;
  const link = completed ? null : taskLink(task);
  const tomorrow = addDays(today, 1);
  const details = [
    showsDay && dayLabel(task.dueDate, today),
    task.subject,
    formatMinutes(estimateMins(task)),
    task.reason,
  ];
  function moveTo(day: string) {
    onChange({ dueDate: day, edited: true });
    tell.success(`Moved to ${dayLabel(day, today).toLowerCase()}`);
  }
  return (
    <li className={clsx("plan-task", completed && "done")}>
      <input
        type="checkbox"
        aria-label={`${completed ? "Mark not done" : "Mark done"}: ${title}`}
        className="checkbox"
        checked={completed}
        onChange={() => onChange({ completed: !completed, completedAt: completed ? null : Date.now() })}
      />
      <div className="min-w-0 flex-1">
        <p className="strong">{title}</p>
        <p className="note">
          <i className={priority} title={`${PRIORITY_LABELS[priority]} priority`} />
          <span className="sr-only">{PRIORITY_LABELS[priority]} priority. </span>
          {details.filter(Boolean).join(" · ")}
        </p>
      </div>
      {link && (
        <Action kind={isNext ? "primary" : "secondary"} compact href={link} aria-label={`Start: ${title}`}>
          Start
        </Action>
      )}
      <Menu
        trigger={<IconButton icon={Ellipsis} label={`More for ${title}`} hint="More" />}
        items={[
          !completed &&
            task.dueDate !== tomorrow && { label: "Move to tomorrow", onSelect: () => moveTo(tomorrow) },
          !completed && task.dueDate !== today && { label: "Do it today", onSelect: () => moveTo(today) },
          { label: "Edit", onSelect: onEdit },
          { label: "Delete", onSelect: onDelete, destructive: true },
        ]}
      />
    </li>
  );
}
