import { getStudyGoalHours, saveStudyGoalHours } from "~/lib/home/dashboard-stats.ts";
import { dailyGoal, focusedToday, focusTimer } from "~/lib/home/focus-timer.ts";
import { el, fill } from "../../../../core/element.ts";
import { dialog } from "../../../../shared/components/ui/dialog.ts";
import { pills } from "../../../../shared/components/ui/pills.ts";
import { ring } from "../../../../shared/components/ui/ring.ts";

const USUAL_GOAL = 2;

const hours = el("input", {
  className: "input",
  type: "number",
  min: "0.5",
  max: "12",
  step: "0.5",
  ariaLabel: "Hours a day",
});
const quick = pills("Hours a day", ["1 hour", "2 hours", "3 hours", "4 hours"], "2 hours", (goal) => {
  hours.value = String(Number.parseInt(goal, 10));
});
const goalModal = dialog(
  "Daily Study Goal",
  "Set how many hours you want to study per day. Progress is tracked via your Pomodoro sessions.",
  el(
    "form",
    { className: "fields", noValidate: true, onsubmit: saveGoal },
    quick.element,
    hours,
    el("button", { className: "action primary" }, "Save Goal"),
  ),
);

export const goalCard = el("button", { className: "goal", onclick: openGoalModal });
updateDailyGoal();
focusTimer.subscribe(updateDailyGoal);

function updateDailyGoal() {
  const { mins } = focusedToday();
  const { minutes, pct } = dailyGoal(mins, getStudyGoalHours());
  fill(
    goalCard,
    ring(88, pct / 100, el("b", { className: "lead" }, `${pct}%`)),
    el(
      "span",
      {},
      el("b", { className: "strong" }, "Today's Goal"),
      el("span", { className: "note" }, `${Math.round(mins)}/${Math.round(minutes)} min`),
    ),
  );
}

function openGoalModal() {
  hours.value = String(getStudyGoalHours());
  goalModal.showModal();
}

function saveGoal(submission: SubmitEvent) {
  submission.preventDefault();
  saveStudyGoalHours(Number(hours.value) || USUAL_GOAL);
  goalModal.close();
  updateDailyGoal();
}
