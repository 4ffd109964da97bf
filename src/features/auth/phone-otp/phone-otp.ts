import { messageOf } from "#common/failure.ts";
import { addressOf } from "../../../core/address.ts";
import { el, icon } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";
import { codeStep } from "./code-step.ts";
import { signUpByPhone } from "./phone-sign-up.ts";

const SHORTEST_NUMBER = 10;

const number = el("input", {
  type: "tel",
  className: "input",
  placeholder: "e.g. 0812 345 6789",
  autocomplete: "tel",
  oninput: () => showError(""),
});
const message = el("p", { className: "outcome", role: "alert" });
const submit = el("button", { className: "action primary" }, "Continue");
const numberStep = el(
  "div",
  { className: "stack" },
  taskHeading(
    ["Enter your", el("br"), "phone number"],
    "We'll use this to set up your account — no code needed.",
  ),
  el("form", { noValidate: true, onsubmit: handleContinue }, field("Phone Number", number), message, submit),
);

showBesidePane(
  plainPane(),
  task(
    false,
    el("a", { className: "icon-button", href: addressOf("authMethod"), title: "Back" }, icon("arrow-left")),
    numberStep,
  ),
);
number.focus();

async function handleContinue(submission: SubmitEvent) {
  submission.preventDefault();
  if (submit.disabled) return;
  const phone = number.value.replace(/\s/g, "");
  if (phone.length < SHORTEST_NUMBER) return showError("Enter a valid Nigerian phone number.");
  showError("");
  const setIdle = setBusy(submit, "Please wait...");
  try {
    const code = await signUpByPhone(phone);
    if (!code) return openPage("profileComplete");
    const step = codeStep(code, () => step.replaceWith(numberStep));
    numberStep.replaceWith(step);
    step.querySelector("input")?.focus();
  } catch (failure) {
    showError(messageOf(failure) || "Network error. Please try again.");
  }
  setIdle();
}

function showError(text: string) {
  message.textContent = text;
}
