import { type Child, el } from "../../../../core/element.ts";
import { taskHeading } from "../../start-frame.ts";

export interface StepNavigation {
  goOn: () => void;
  /** Missing in the first step. */
  goBack?: () => void;
}

/** A step of the set-up. The `next` button or Enter continues once `next` is enabled. */
export function step(
  title: string,
  line: string,
  { goOn, goBack }: StepNavigation,
  next: HTMLButtonElement,
  ...content: Child[]
) {
  const submit = (submission: SubmitEvent) => {
    submission.preventDefault();
    goOn();
  };
  return el(
    "form",
    { noValidate: true, onsubmit: submit },
    taskHeading(title, line),
    ...content,
    el(
      "div",
      { className: "line ways" },
      goBack && el("button", { type: "button", className: "action", onclick: goBack }, "Back"),
      next,
    ),
  );
}

export const nextButton = (label = "Continue") =>
  el("button", { className: "action primary", disabled: true }, label);
