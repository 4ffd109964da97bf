import { messageOf } from "#common/failure.ts";
import { formatPhoneForDisplay } from "~/lib/account/phone-number.ts";
import { verifySignInCode } from "~/lib/account/phone-sign-in.ts";
import { el } from "../../../core/element.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { taskHeading } from "../start-frame.ts";
import { sendCode, type WaitingCode } from "./phone-sign-up.ts";

interface CodeStepActions {
  changeNumber: () => void;
  onSignedIn: () => void;
}

/** Asks for the code that was sent to the phone, which proves that the number is the student's. */
export function codeStep(first: WaitingCode, { changeNumber, onSignedIn }: CodeStepActions) {
  const code = el("input", {
    className: "input",
    inputMode: "numeric",
    autocomplete: "one-time-code",
    maxLength: 6,
    required: true,
    pattern: "\\d{6}",
    title: "The 6 digits of the code",
  });
  const message = el("p", { className: "outcome", role: "alert" });
  const testCode = el("p", { className: "note" });
  const verify = el("button", { className: "action primary" }, "Verify");
  const resend = el("button", { type: "button", className: "link", onclick: sendAgain });
  let ticking: ReturnType<typeof setInterval> | undefined;

  function wait({ resendAfterSeconds, devCode, notice = "" }: WaitingCode) {
    message.textContent = notice;
    // Only test servers return the code, because they send no messages.
    testCode.textContent = devCode ? `Test server code: ${devCode}` : "";
    let left = resendAfterSeconds;
    const tick = () => {
      resend.disabled = left > 0;
      resend.textContent = left > 0 ? `Resend code in ${left}s` : "Resend code";
      if (left-- <= 0) clearInterval(ticking);
    };
    clearInterval(ticking);
    ticking = setInterval(tick, 1000);
    tick();
  }
  async function sendAgain() {
    resend.disabled = true;
    try {
      wait(await sendCode(first.sentTo));
    } catch (failure) {
      message.textContent = messageOf(failure);
      resend.disabled = false;
    }
  }
  async function check(submission: SubmitEvent) {
    submission.preventDefault();
    message.textContent = "";
    const setIdle = setBusy(verify, "Checking…");
    const answer = await verifySignInCode(first.sentTo, code.value);
    if (answer.ok) return onSignedIn();
    setIdle();
    message.textContent = answer.message;
    code.value = "";
    code.focus();
  }
  wait(first);
  return el(
    "div",
    { className: "stack" },
    taskHeading("Enter the code", [
      `We sent a 6-digit code to ${formatPhoneForDisplay(first.sentTo)}. `,
      el("button", { className: "link", onclick: changeNumber }, "Change number"),
    ]),
    el(
      "form",
      { className: "stack", onsubmit: check },
      field("Verification code", code),
      testCode,
      message,
      verify,
      resend,
    ),
  );
}
