import { auth } from "#common/api/auth.ts";
import { call } from "~/lib/api/call.ts";
import { addressOf } from "../../../core/address.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { cardDeck } from "../card-deck.ts";
import { failureTextWith, NO_CONNECTION } from "../failure-text.ts";
import { googleButton } from "../google-button.ts";
import { resendButton } from "../resend-verification.ts";
import { routeAfterAuth } from "../route-after-auth.ts";
import { paneHeading, showBesidePane, task, taskHeading, trustedBy } from "../start-frame.ts";

const MIN_PASSWORD_LENGTH = 8;

const fullName = el("input", {
  className: "input",
  placeholder: "e.g. Amara Okafor",
  autocomplete: "name",
  required: true,
});
const email = el("input", { type: "email", className: "input", autocomplete: "username", required: true });
const password = newPassword();
const confirmation = newPassword();
const create = el("button", { className: "action primary" }, "Create Account");
const message = el("p", { className: "outcome", role: "alert" });

const newAccount = el(
  "div",
  { className: "stack" },
  taskHeading("Create Account", "Fill in your details to get started."),
  el(
    "nav",
    { className: "segmented" },
    el("a", { href: addressOf("login") }, "Login"),
    el("span", { ariaCurrent: "page" }, "Register"),
  ),
  el(
    "form",
    { onsubmit: handleRegister },
    field("Full Name", fullName),
    field("Email Address", email),
    el("div", { className: "two" }, field("Password", password), field("Confirm Password", confirmation)),
    create,
  ),
);

showBesidePane(
  [paneHeading("Join the Community.", "Start Learning."), cardDeck(), trustedBy()],
  task(
    false,
    el("a", { className: "link corner", href: addressOf("authMethod") }, "Choose a different sign-in method"),
    newAccount,
    message,
    el("p", { className: "note or" }, "Or continue with"),
    googleButton(showError, routeAfterAuth),
  ),
);

async function handleRegister(submission: SubmitEvent) {
  submission.preventDefault();
  showError("");
  if (password.value !== confirmation.value) return showError("Passwords do not match.");
  if (password.value.length < MIN_PASSWORD_LENGTH)
    return showError("Password must be at least 8 characters.");
  const setIdle = setBusy(create, "Creating account...");
  const address = email.value.trim();
  try {
    await call(auth.register, {
      body: { email: address, password: password.value, fullName: fullName.value.trim() },
    });
    newAccount.replaceWith(verifyScreen(address));
  } catch (failure) {
    showError(failureTextWith({ unanswered: NO_CONNECTION })(failure, "Registration failed."));
    setIdle();
  }
}

const verifyScreen = (address: string) =>
  el(
    "div",
    { className: "stack", role: "status" },
    taskHeading("Check Your Email", [
      "We've sent a verification link to ",
      el("b", {}, address),
      ". Click it to activate your account.",
    ]),
    el("p", {}, "Didn't get it? Check your spam folder or"),
    resendButton(() => address),
    el("a", { className: "action primary", href: addressOf("login") }, "Back to Login"),
  );

function showError(text: string) {
  message.textContent = text;
}

function newPassword() {
  return el("input", { type: "password", className: "input", autocomplete: "new-password", required: true });
}
