import { todayIso } from "#common/calendar-days.ts";
import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { dueBySubject } from "~/lib/flashcards/due-cards.ts";
import { decline } from "~/lib/plan/declined-tasks.ts";
import { getExamInfo } from "~/lib/plan/exam-info.ts";
import type { DueCards } from "~/lib/plan/refresh-plan.ts";
import { loadTasks, type StudyTask, saveTasks, tasksDueToday } from "~/lib/plan/study-tasks.ts";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import { getWeakSubjects } from "~/lib/practice/history/statistics.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { addDailyTasks } from "./daily-tasks.ts";
import { dueCardsList, examCard, priorityList, studyStats } from "./plan-overview.ts";
import { weekAfter } from "./plan-week.ts";
import { planningSuggestion } from "./planning-suggestion.ts";
import { quickAdd, taskFilter, taskList, titleOfDay } from "./task-list.ts";

const weak = getWeakSubjects(getTestHistory());
const exam = getExamInfo();
const suggestion = planningSuggestion({ weak, exam });
let weeks = 0;
let selected = todayIso();

const doneToday = el("span", { className: "pill blue" });
const week = el("div", { className: "week" });
const title = el("h2", { className: "lead grow" });
const filter = taskFilter(draw);
const list = el("ul", { className: "rows" });
const stats = el("div", { className: "stats" });
const dueCards = el("ul", { className: "rows" });
const priorities = el("ul", { className: "rows" });

show(
  el(
    "main",
    { className: "page columns" },
    el(
      "div",
      {},
      el(
        "header",
        { className: "line" },
        el(
          "div",
          { className: "grow" },
          el("p", { className: "note" }, "Productivity Hub"),
          el("h1", { className: "headline" }, "Plan"),
        ),
        doneToday,
      ),
      el(
        "section",
        { className: "suggestion" },
        icon("lightbulb"),
        el(
          "div",
          {},
          el("p", { className: "label quiet" }, "AI Planning Suggestion"),
          el("h2", { className: "title" }, el("span", { className: "marked" }, suggestion.headline)),
          el("p", { className: "quiet" }, suggestion.text),
        ),
      ),
      el(
        "section",
        {},
        el(
          "div",
          { className: "line weeks" },
          el("h2", { className: "lead grow" }, "This Week"),
          el(
            "button",
            { className: "icon-button", title: "Back", onclick: () => turn(-1) },
            icon("chevron-left"),
          ),
          el(
            "button",
            { className: "icon-button", title: "Forward", onclick: () => turn(1) },
            icon("chevron-right"),
          ),
        ),
        week,
      ),
      el(
        "section",
        { className: "tasks" },
        el("div", { className: "line" }, title, filter.element),
        quickAdd(addTask),
        list,
      ),
    ),
    el(
      "aside",
      { className: "side" },
      el("section", {}, el("h2", { className: "lead" }, "Study Stats"), stats),
      el(
        "section",
        { className: "section" },
        el("h2", { className: "lead" }, "Upcoming Exams"),
        examCard(exam),
      ),
      el("section", { className: "section" }, el("h2", { className: "lead" }, "Flashcards Due"), dueCards),
      el("section", { className: "section" }, el("h2", { className: "lead" }, "Priority Tasks"), priorities),
    ),
  ),
);
draw();
void build();

async function build() {
  const due = readDueCards();
  await addDailyTasks(async () => ({ weak, exam, due: await due }));
  draw();
  fill(dueCards, dueCardsList(await due));
}

/** Returns an empty list if the question bank can't be read. */
async function readDueCards(): Promise<DueCards> {
  try {
    await db.init();
    return await dueBySubject(getPlanSubjects());
  } catch {
    return [];
  }
}

function draw() {
  const tasks = loadTasks();
  const today = tasksDueToday(tasks);
  fill(doneToday, `${today.filter(({ completed }) => completed).length}/${today.length} done today`);
  drawWeek(tasks);
  fill(title, titleOfDay(selected));
  fill(
    list,
    taskList(filter.shown(tasks.filter(({ dueDate }) => dueDate === selected)), {
      tick: ({ id, completed }) =>
        change(
          tasks.map((task) =>
            task.id === id
              ? { ...task, completed: !completed, completedAt: completed ? null : Date.now() }
              : task,
          ),
        ),
      remove(removed) {
        decline(removed);
        change(tasks.filter((task) => task.id !== removed.id));
      },
    }),
  );
  fill(stats, studyStats(tasks, Date.now()));
  fill(
    priorities,
    priorityList(tasks, ({ dueDate }) => select(dueDate)),
  );
}

function drawWeek(tasks: StudyTask[]) {
  const days = weekAfter(weeks).map(({ key, label, short, date }) => {
    const classes = [
      "lozenge",
      key === selected && "chosen",
      tasks.some((task) => task.dueDate === key) && "has",
    ];
    return el(
      "button",
      {
        name: key,
        className: key === todayIso() ? "day label today" : "day label",
        ariaLabel: label,
        ariaPressed: String(key === selected),
        onclick: () => select(key),
      },
      short,
      el("span", { className: classes.filter(Boolean).join(" ") }, date),
    );
  });
  fill(week, days);
}

function turn(by: number) {
  weeks += by;
  drawWeek(loadTasks());
}

function select(day: string) {
  selected = day;
  draw();
}

function addTask(title: string, priority: StudyTask["priority"]) {
  const task: StudyTask = {
    id: `manual-${Date.now()}`,
    title,
    subject: null,
    priority,
    dueDate: selected,
    completed: false,
    source: "manual",
  };
  return change([...loadTasks(), task]);
}

/** Saves the tasks and redraws the page from the storage. */
function change(tasks: StudyTask[]) {
  const isSaved = saveTasks(tasks);
  draw();
  if (!isSaved) void say("Could not save your plan. Free some space and try again.");
  return isSaved;
}
