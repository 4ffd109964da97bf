import { replyTo } from "~/lib/support/tickets.ts";
import { el, fill } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { sessionProblem } from "../../../../shared/services/end-session.ts";

const NOT_SENT = "Failed to send reply — please check your connection and try again.";

/** Errors of `onSent` are ignored, because the reply has already been sent. */
export function replyForm(id: string, onSent: () => Promise<void>) {
  const field = el("textarea", {
    className: "input",
    rows: 3,
    placeholder: "Write a reply…",
    ariaLabel: "Your reply",
  });
  const button = el("button", { className: "action primary" }, "Send Reply");
  return el("form", { className: "line grow", onsubmit: send }, field, button);

  async function send(submission: SubmitEvent) {
    submission.preventDefault();
    const text = field.value.trim();
    if (text === "") return;
    button.disabled = true;
    fill(button, "Sending…");
    try {
      await replyTo(id, text);
      field.value = "";
      await onSent().catch(() => {});
      field.focus();
    } catch (failure) {
      void say(sessionProblem(failure) ?? NOT_SENT);
    }
    button.disabled = false;
    fill(button, "Send Reply");
  }
}
