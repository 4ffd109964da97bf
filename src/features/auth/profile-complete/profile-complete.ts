import { messageOf } from "#common/failure.ts";
import { changeUser } from "~/lib/account/profile-fields.ts";
import { mergeUserStats } from "~/lib/account/user-stats.ts";
import { whatIsMissing } from "~/lib/onboarding/profile-answers.ts";
import { el, icon } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";
import { openStatePicker } from "./state-picker.ts";

const first = nameField("e.g. Amara", "given-name");
const last = nameField("e.g. Okafor", "family-name");
const consent = el("input", { type: "checkbox", onchange: () => showError("") });
const message = el("p", { className: "outcome", role: "alert" });

let state = "";
const stateName = el("span", { className: "grow quiet" }, "Select your state");
const stateField = el(
  "button",
  { type: "button", className: "input line state", onclick: () => openStatePicker(state, chooseState) },
  stateName,
  icon("chevron-down"),
);
stateField.setAttribute("aria-haspopup", "dialog");

showBesidePane(
  plainPane(),
  task(
    false,
    el("p", { className: "label quiet" }, "PROFILE"),
    taskHeading(
      ["Tell us about", el("br"), "yourself"],
      "This helps us personalise your experience and lets teachers find you on Vazuzevu.",
    ),
    el(
      "form",
      { noValidate: true, onsubmit: completeProfile },
      el("div", { className: "two" }, field("First Name", first), field("Last Name", last)),
      field("State of Origin", stateField),
      el(
        "label",
        { className: "consent" },
        consent,
        el(
          "span",
          { className: "note" },
          "I agree that Vazuzevu may collect and process my personal data (name, phone, state) to deliver the service, in accordance with the ",
          el("b", {}, "Nigeria Data Protection Regulation (NDPR)"),
          ". My data will not be sold to third parties.",
        ),
      ),
      message,
      el("button", { className: "action primary" }, "Complete Profile"),
    ),
  ),
);

function chooseState(chosen: string) {
  state = chosen;
  stateName.textContent = chosen;
  stateName.classList.remove("quiet");
  showError("");
}

function completeProfile(submission: SubmitEvent) {
  submission.preventDefault();
  const missing = whatIsMissing({
    first: first.value,
    last: last.value,
    state,
    hasConsented: consent.checked,
  });
  showError(missing);
  if (missing) return;
  const name = `${first.value.trim()} ${last.value.trim()}`;
  try {
    changeUser({ fullName: name, name, state });
  } catch (failure) {
    return showError(messageOf(failure));
  }
  mergeUserStats({ name, state });
  openPage("educationStage");
}

function showError(text: string) {
  message.textContent = text;
}

function nameField(example: string, hint: "given-name" | "family-name") {
  return el("input", {
    className: "input",
    placeholder: example,
    autocomplete: hint,
    oninput: () => showError(""),
  });
}
