import { Check } from "lucide-react";
import { type FormEvent, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Field, FormError } from "~/components/field.tsx";
import { PasswordInput } from "~/components/password-input.tsx";
import { forgotPassword } from "~/lib/account/auth-flow.ts";
import { changePassword, isWrongPassword, whyNotChanged } from "~/lib/account/security.ts";
import { isTrial } from "~/lib/flags.ts";
import { askSupport } from "~/lib/support/ask-support.ts";
import { tell } from "~/lib/tell.ts";
import { SettingsSection } from "./settings-section.tsx";

const MIN_PASSWORD_LENGTH = 8;

interface ChangePasswordProps {
  email: string;
  onChanged: () => void;
}

export function ChangePassword({ email, onChanged }: ChangePasswordProps) {
  const [current, setCurrent] = useState("");
  const [next, setNext] = useState("");
  const [mistake, setMistake] = useState<Mistake>({});
  const [isSaving, setIsSaving] = useState(false);

  async function submit(submission: FormEvent) {
    submission.preventDefault();
    if (isSaving) return;
    const mistake = mistakeIn(current, next);
    setMistake(mistake ?? {});
    if (mistake) return;
    setIsSaving(true);
    try {
      await changePassword(current, next);
      setCurrent("");
      setNext("");
      tell.success("Password changed. Other devices were signed out.");
      onChanged();
    } catch (failure) {
      const reason = whyNotChanged(failure);
      setMistake(isWrongPassword(failure) ? { current: reason } : { refusal: reason });
    }
    setIsSaving(false);
  }
  return (
    <SettingsSection
      title="Change password"
      description="Other devices are signed out when you change it. This computer stays signed in."
    >
      <form noValidate className="grid gap-3.5" onSubmit={submit}>
        <Field label="Current password" error={mistake.current}>
          <PasswordInput
            autoComplete="current-password"
            value={current}
            onChange={(event) => setCurrent(event.target.value)}
          />
        </Field>
        <Field
          label="New password"
          note="At least 8 characters. A short phrase only you would know is strongest."
          error={mistake.next}
        >
          <PasswordInput
            autoComplete="new-password"
            value={next}
            onChange={(event) => setNext(event.target.value)}
          />
        </Field>
        <FormError>{mistake.refusal}</FormError>
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <Action type="submit" busy={isSaving && "Saving…"}>
            Change password
          </Action>
          <ResetLink email={email} />
        </div>
      </form>
    </SettingsSection>
  );
}

/** Validation errors by field; `refusal` is the server's error for the whole form. */
type Mistake = Partial<Record<"current" | "next" | "refusal", string>>;

function mistakeIn(current: string, next: string): Mistake | null {
  if (current === "") return { current: "Enter your current password." };
  // Counts characters instead of UTF-16 units, so that an emoji counts once.
  const isLongEnough = [...next].length >= MIN_PASSWORD_LENGTH;
  return isLongEnough ? null : { next: "Use at least 8 characters for the new password." };
}

function ResetLink({ email }: { email: string }) {
  const [phase, setPhase] = useState<"idle" | "sending" | "sent">("idle");

  async function send() {
    if (!email) return tell.error(`No email on this account. Please ${askSupport()}.`);
    setPhase("sending");
    const outcome = await forgotPassword(email);
    if (!outcome.ok) tell.error(outcome.error);
    setPhase(outcome.ok ? "sent" : "idle");
  }
  if (phase === "sent") {
    return (
      <p role="status" className="flex items-center gap-2 px-3">
        <Check size={20} className="text-success" /> Reset link sent to {email}
      </p>
    );
  }
  return (
    <Action kind="quiet" busy={phase === "sending" && "Sending…"} onClick={send}>
      {isTrial() ? "Forgot it?" : "Forgot it? Email me a reset link"}
    </Action>
  );
}
