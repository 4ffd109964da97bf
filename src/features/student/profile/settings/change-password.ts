/*
 * Provides the form for changing the password. A submission is first checked on this computer, and
 * only one without a mistake is sent to the server. The outcome of either step appears in the same
 * status line below the fields.
 */
import { changePassword as change } from "~/lib/account/security.ts";
import { ApiError } from "~/lib/api/client.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { el } from "../../../../core/element.ts";
import { VorovaduZuz } from "../../../../shared/services/apiClient.ts";
import { askToSignIn, sessionProblem } from "../../../../shared/services/end-session.ts";

const MIN_PASSWORD_LENGTH = 8;
const TOO_OFTEN = 429;

const current = passwordField("Current Password", "current-password");
const next = passwordField("New Password (min 8 chars)", "new-password");
const again = passwordField("Confirm New Password", "new-password");
const message = el("p", { className: "strong message", role: "status", hidden: true });
const button = el("button", { className: "action" }, "Update Password");

export const changePassword = el(
  "form",
  { className: "part fields", noValidate: true, onsubmit: updatePassword },
  el("h3", { className: "lead" }, "Change Password"),
  current,
  next,
  again,
  message,
  button,
);

async function updatePassword(submission: SubmitEvent) {
  submission.preventDefault();
  const mistake = mistakeIn(current.value, next.value, again.value);
  if (mistake) return showMessage(mistake, "wrong");
  // Stops a second submission, by click or by Enter, while the first is under way.
  button.disabled = true;
  try {
    await change(current.value, next.value);
    // The fields are emptied only after a success, so after a failure the student can correct what
    // was typed.
    for (const field of [current, next, again]) field.value = "";
    showMessage("Password updated successfully!", "right");
  } catch (failure) {
    // The session is checked first: a 401 also lies in the range that whyNotChanged takes for a
    // wrong password.
    showMessage(sessionProblem(failure) ?? whyNotChanged(failure), "wrong");
  }
  button.disabled = false;
}

/**
 * Returns the first mistake found, or an empty text if there is none. "1234567" repeated as
 * "other" is therefore reported as too short, not as different.
 */
function mistakeIn(current: string, next: string, again: string) {
  if (!current || !next || !again) return "Please fill all fields.";
  // Spreading counts code points, so an emoji outside the basic plane counts as one character
  // where length would count two.
  if ([...next].length < MIN_PASSWORD_LENGTH) return "New password must be at least 8 characters.";
  if (next !== again) return "New passwords do not match.";
  return isSignedIn() ? "" : askToSignIn();
}

function whyNotChanged(failure: unknown) {
  // A failure that didn't come from the API is treated as status 0, which is outside the 4xx range
  // and gets the general message.
  const { status, data } = failure instanceof ApiError ? failure : new ApiError(0, null);
  const isPasswordWrong = status >= 400 && status < 500 && status !== TOO_OFTEN;
  return isPasswordWrong ? "Current password is incorrect." : VorovaduZuz.messageFor(status, data);
}

function showMessage(text: string, tone: "right" | "wrong") {
  message.className = `strong message ${tone}`;
  message.textContent = text;
  message.hidden = false;
}

function passwordField(placeholder: string, autocomplete: "current-password" | "new-password") {
  return el("input", {
    type: "password",
    className: "input",
    placeholder,
    ariaLabel: placeholder,
    autocomplete,
  });
}
