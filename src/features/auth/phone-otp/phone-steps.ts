import { messageOf } from "#common/failure.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { codeStep } from "./code-step.ts";
import { signUpByPhone } from "./phone-sign-up.ts";

const SHORTEST_NUMBER = 10;

/** Signs the student in by phone number, with a code if the server requires one. */
export function phoneSteps(heading: HTMLElement, onSignedIn: () => void, knownNumber = "") {
  const number = el("input", {
    type: "tel",
    className: "input",
    placeholder: "e.g. 0812 345 6789",
    autocomplete: "tel",
    value: knownNumber,
    oninput: () => showError(""),
  });
  const message = el("p", { className: "outcome", role: "alert" });
  const submit = el("button", { className: "action primary" }, "Continue");
  const numberStep = el(
    "div",
    { className: "stack" },
    heading,
    el(
      "form",
      { className: "stack", noValidate: true, onsubmit: handleContinue },
      field("Phone Number", number),
      message,
      submit,
    ),
  );

  async function handleContinue(submission: SubmitEvent) {
    submission.preventDefault();
    if (submit.disabled) return;
    const phone = number.value.replace(/\s/g, "");
    if (phone.length < SHORTEST_NUMBER) return showError("Enter a valid Nigerian phone number.");
    showError("");
    const setIdle = setBusy(submit, "Please wait...");
    try {
      const code = await signUpByPhone(phone);
      // The button stays busy until the next page has loaded.
      if (!code) return onSignedIn();
      const step = codeStep(code, { changeNumber: () => step.replaceWith(numberStep), onSignedIn });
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
  return numberStep;
}
