import type { Department } from "~/lib/onboarding/onboarding-config.ts";
import { el, icon } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import type { SetupChoice } from "./choice.ts";
import { nextButton, type StepNavigation, step } from "./step.ts";

const DEPARTMENTS: [id: Department, label: string, look: IconName][] = [
  ["science", "Science", "flask-conical"],
  ["art", "Arts", "feather"],
  ["commercial", "Commercial", "briefcase-business"],
];

/** `onChange` is called after the student has chosen another department. */
export function departmentStep(choice: SetupChoice, navigation: StepNavigation, onChange: () => void) {
  const next = nextButton();
  next.disabled = choice.department === null;
  function selectCourse(department: Department) {
    choice.department = department;
    next.disabled = false;
    onChange();
  }
  return step(
    "Select Department",
    "What's your core focus?",
    navigation,
    next,
    el(
      "div",
      { className: "departments", role: "radiogroup", ariaLabel: "Department" },
      DEPARTMENTS.map(([id, label, look]) =>
        el(
          "label",
          { className: "option" },
          el("input", {
            type: "radio",
            name: "department",
            checked: id === choice.department,
            onchange: () => selectCourse(id),
          }),
          icon(look),
          el("b", { className: "lead" }, label),
        ),
      ),
    ),
  );
}
