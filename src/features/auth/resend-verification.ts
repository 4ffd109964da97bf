import { resendVerification } from "~/lib/account/auth-flow.ts";
import { el } from "../../core/element.ts";

const LABEL = "Resend verification email";
const AGAIN_MS = 30_000;

/** A button that sends the verification e-mail again and shows whether it was sent. */
export function resendButton(addressNow: () => string) {
  const outcome = el("p", { role: "status" });
  const button = el("button", { type: "button", className: "link", onclick: resend }, LABEL);

  async function resend() {
    button.disabled = true;
    button.textContent = "Sending…";
    outcome.textContent = "";
    setTimeout(() => {
      button.disabled = false;
    }, AGAIN_MS);
    const isSent = await resendVerification(addressNow());
    button.textContent = LABEL;
    outcome.textContent = isSent
      ? "Sent! Check your inbox."
      : "Could not send the email. Try again in a moment.";
  }
  return [button, outcome];
}
