import { login } from "~/lib/account/auth-flow.ts";
import { stored } from "~/lib/stored.ts";
import { addressOf } from "../../../core/address.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { cardDeck } from "../card-deck.ts";
import { explainedBy, NO_CONNECTION } from "../explain.ts";
import { googleButton } from "../google-button.ts";
import { resendButton } from "../resend-verification.ts";
import { routeAfterAuth } from "../route-after-auth.ts";
import { AuthService } from "../services/authService.ts";
import { paneHeading, showBesidePane, task, taskHeading, trustedBy } from "../start-frame.ts";
import { openForgotModal } from "./forgot-password.ts";

const email = el("input", { type: "email", className: "input", autocomplete: "username", required: true });
const password = el("input", {
  type: "password",
  className: "input",
  autocomplete: "current-password",
  required: true,
});
const signIn = el("button", { className: "action primary" }, "Sign In");
const message = el("p", { className: "outcome", role: "alert" });

let unverifiedEmail = "";
const unverified = el(
  "div",
  { className: "notice warm", role: "alert", hidden: true },
  el("p", { className: "strong" }, "Your email hasn't been verified yet."),
  el("p", {}, "Check your inbox for the verification link, or"),
  resendButton(() => unverifiedEmail),
);

if (stored.setupComplete.read() && AuthService.isAuthenticated()) location.replace(addressOf("home"));
else showPage();

function showPage() {
  if (new URLSearchParams(location.search).get("registered")) {
    message.textContent = "Account created! Sign in to continue.";
    message.classList.add("right");
  }
  showBesidePane(
    [paneHeading("Master Your Exams.", "Build Your Future."), cardDeck(), trustedBy()],
    task(
      false,
      el(
        "a",
        { className: "link corner", href: addressOf("authMethod") },
        "Choose a different sign-in method",
      ),
      taskHeading("Welcome Back", "Enter details to access your account."),
      el(
        "nav",
        { className: "segmented" },
        el("span", { ariaCurrent: "page" }, "Login"),
        el("a", { href: addressOf("register") }, "Register"),
      ),
      el(
        "form",
        { onsubmit: handleLogin },
        field("Email address", email),
        el(
          "div",
          { className: "password" },
          field("Password", password),
          // Above the field for the eye, behind it for the keys.
          el(
            "button",
            { type: "button", className: "link", onclick: () => openForgotModal(email.value) },
            "Forgot?",
          ),
        ),
        signIn,
      ),
      message,
      unverified,
      googleButton(showError),
    ),
  );
}

async function handleLogin(submission: SubmitEvent) {
  submission.preventDefault();
  showError("");
  unverified.hidden = true;
  const setIdle = setBusy(signIn, "Signing in...");
  const result = await login(email.value.trim(), password.value, explainedBy({ unanswered: NO_CONNECTION }));
  // The button stays as it is while the next page loads.
  if (result.ok) return routeAfterAuth();
  setIdle();
  if (!result.unverifiedEmail) return showError(result.error);
  unverifiedEmail = result.unverifiedEmail;
  unverified.hidden = false;
}

function showError(text: string) {
  message.classList.remove("right");
  message.textContent = text;
}
