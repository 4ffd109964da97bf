import { parseDay, todayIso } from "#common/calendar-days.ts";
import { PRIORITY_LABELS, weekdayAndDay } from "~/lib/plan/plan-view.ts";
import { type StudyTask, sortDayTasks } from "~/lib/plan/study-tasks.ts";
import { el, icon } from "../../../../core/element.ts";
import { choiceList } from "../../../../shared/components/ui/choice-list.ts";

type Priority = StudyTask["priority"];

const FILTERS = [
  { label: "All", shows: () => true },
  { label: "Pending", shows: ({ completed }: StudyTask) => !completed },
  { label: "Completed", shows: ({ completed }: StudyTask) => completed },
];

export const titleOfDay = (day: string) =>
  day === todayIso() ? "Today's Tasks" : weekdayAndDay(parseDay(day));

/** Buttons that filter a day's tasks. `shown` returns the matching ones, sorted. */
export function taskFilter(onChange: () => void) {
  let chosen = FILTERS[0];
  const buttons = FILTERS.map((filter) =>
    el(
      "button",
      { className: "chip", ariaPressed: String(filter === chosen), onclick: () => choose(filter) },
      filter.label,
    ),
  );
  function choose(filter: (typeof FILTERS)[number]) {
    chosen = filter;
    for (const button of buttons) button.ariaPressed = String(button.textContent === filter.label);
    onChange();
  }
  return {
    element: buttons,
    shown: (tasks: StudyTask[]) => sortDayTasks(tasks.filter((task) => chosen?.shows(task))),
  };
}

/** `add` returns false if the task could not be saved; then the text stays in the field. */
export function quickAdd(add: (title: string, priority: Priority) => boolean) {
  let priority: Priority = "med";
  const field = el("input", {
    className: "input",
    placeholder: "Add a task for this day...",
    ariaLabel: "Add a task for this day",
  });
  const priorities = choiceList("Priority", "priority", PRIORITIES, priority, (chosen) => {
    priority = chosen as Priority;
  });
  return el(
    "form",
    {
      className: "add",
      onsubmit(submission: SubmitEvent) {
        submission.preventDefault();
        const title = field.value.trim();
        if (title && add(title, priority)) field.value = "";
      },
    },
    field,
    priorities,
    el("button", { className: "action" }, "Add"),
  );
}

const PRIORITIES = (["med", "high", "low"] as const).map((id) => [id, PRIORITY_LABELS[id]] as const);

interface Changes {
  tick: (task: StudyTask) => void;
  remove: (task: StudyTask) => void;
}

export function taskList(tasks: StudyTask[], { tick, remove }: Changes) {
  if (tasks.length === 0) {
    return el(
      "li",
      { className: "nothing" },
      el("b", { className: "strong" }, "No tasks for this day"),
      el(
        "span",
        { className: "note" },
        "Add one above, or check back after your next test/lesson — Plan builds tasks from your weak topics automatically.",
      ),
    );
  }
  return tasks.map((task) => {
    const { id, title, subject, completed } = task;
    return el(
      "li",
      { className: completed ? "finished" : "" },
      el(
        "button",
        {
          name: id,
          className: completed ? "checkbox on" : "checkbox",
          role: "checkbox",
          ariaLabel: title,
          ariaChecked: String(completed),
          onclick: () => tick(task),
        },
        completed && icon("check"),
      ),
      priorityDot(task),
      el(
        "span",
        { className: "grow" },
        el("b", { className: "strong" }, title),
        subject && el("span", { className: "note" }, subject),
      ),
      el(
        "button",
        {
          className: "icon-button",
          title: "Delete",
          ariaLabel: `Delete ${title}`,
          onclick: () => remove(task),
        },
        icon("trash-2"),
      ),
    );
  });
}

/** Has a label too, because not everybody can tell the colours apart. */
export const priorityDot = ({ priority }: StudyTask) =>
  el("i", {
    className: `dot ${priority}`,
    role: "img",
    title: PRIORITY_LABELS[priority],
    ariaLabel: `${PRIORITY_LABELS[priority]} priority`,
  });
