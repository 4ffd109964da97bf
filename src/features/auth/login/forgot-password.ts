import { auth } from "#common/api/auth.ts";
import { messageOf } from "#common/failure.ts";
import { call, errorResponse } from "~/lib/api/call.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { dialog } from "../../../shared/components/ui/dialog.ts";
import { field } from "../../../shared/components/ui/field.ts";

const address = el("input", { type: "email", className: "input", autocomplete: "username", required: true });
const send = el("button", { className: "action primary" }, "Send Reset Link");
const outcome = el("p", { className: "outcome", role: "alert" });
const form = el(
  "form",
  { className: "fields", onsubmit: submitForgotPassword },
  field("Email address", address),
  send,
);

let box: HTMLDialogElement | undefined;

/** Opens the dialog with the address that the student has already typed on the page. */
export function openForgotModal(typed: string) {
  box ??= dialog(
    "Reset Password",
    "Enter your email and we'll send a link to reset your password.",
    form,
    outcome,
  );
  if (typed) address.value = typed;
  form.hidden = false;
  outcome.textContent = "";
  box.showModal();
}

async function submitForgotPassword(submission: SubmitEvent) {
  submission.preventDefault();
  outcome.textContent = "";
  const setIdle = setBusy(send, "Sending…");
  try {
    await sendResetLink(address.value.trim());
    form.hidden = true;
    outcome.classList.add("right");
    outcome.textContent = "Check your email! A reset link has been sent if an account exists.";
  } catch (failure) {
    outcome.classList.remove("right");
    outcome.textContent = messageOf(failure) || "Something went wrong. Try again.";
  }
  setIdle();
}

async function sendResetLink(email: string) {
  const { success, error } = await call(auth.forgotPassword, { body: { email } }).catch(
    errorResponse(auth.forgotPassword),
  );
  if (!success) throw new Error(error || "Failed to send reset email");
}
