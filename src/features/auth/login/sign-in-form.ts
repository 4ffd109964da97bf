import { login } from "~/lib/account/auth-flow.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { failureTextWith, NO_CONNECTION } from "../failure-text.ts";
import { googleButton } from "../google-button.ts";
import { resendButton } from "../resend-verification.ts";
import { openForgotModal } from "./forgot-password.ts";

/** A form to sign in by e-mail address and password, or with Google. `knownEmail` is filled in. */
export function signInForm(onSignedIn: () => void, knownEmail = "") {
  const email = el("input", {
    type: "email",
    className: "input",
    autocomplete: "username",
    required: true,
    value: knownEmail,
  });
  const password = el("input", {
    type: "password",
    className: "input",
    autocomplete: "current-password",
    required: true,
    autofocus: knownEmail !== "",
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

  async function handleLogin(submission: SubmitEvent) {
    submission.preventDefault();
    showMessage("");
    const setIdle = setBusy(signIn, "Signing in...");
    const result = await login(email.value.trim(), password.value, {
      explain: failureTextWith({ unanswered: NO_CONNECTION }),
    });
    // The button stays busy until the next page has loaded.
    if (result.ok) return onSignedIn();
    setIdle();
    if (!result.unverifiedEmail) return showMessage(result.error);
    unverifiedEmail = result.unverifiedEmail;
    unverified.hidden = false;
  }
  function showMessage(text: string, isGood = false) {
    message.classList.toggle("right", isGood);
    message.textContent = text;
  }

  const element = el(
    "div",
    { className: "stack" },
    el(
      "form",
      { className: "stack", onsubmit: handleLogin },
      field("Email address", email),
      el(
        "div",
        { className: "password" },
        field("Password", password),
        // Placed after the field in the tab order; the style sheet shows it above.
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
    googleButton(showMessage, onSignedIn),
  );
  return { element, showMessage };
}
