import { el } from "../../../../core/element.ts";
import { dateInput } from "../../../../shared/components/ui/date-input.ts";
import { field } from "../../../../shared/components/ui/field.ts";
import type { SetupChoice } from "./choice.ts";
import { nextButton, type StepNavigation, step } from "./step.ts";

export function planStep(choice: SetupChoice, navigation: StepNavigation) {
  const next = nextButton("Finish");
  const examDate = dateInput(validateStep4);
  examDate.value = choice.examDate;
  const hours = el("output", { className: "figure" }, `${choice.dailyGoalHours}h`);
  const goal = el("input", {
    type: "range",
    min: "1",
    max: "10",
    value: String(choice.dailyGoalHours),
    oninput() {
      choice.dailyGoalHours = goal.valueAsNumber;
      hours.textContent = `${choice.dailyGoalHours}h`;
    },
  });
  function validateStep4() {
    choice.examDate = examDate.value;
    next.disabled = choice.examDate === "";
  }
  validateStep4();
  return step(
    "Study Plan",
    "Set your timeline.",
    navigation,
    next,
    field("First Exam Date", examDate),
    field("Daily Goal", el("span", { className: "line goal" }, goal, hours)),
  );
}
