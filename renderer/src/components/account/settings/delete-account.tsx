import { type FormEvent, useState } from "react";
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { Field, FormError } from "~/components/field.tsx";
import { PasswordInput } from "~/components/password-input.tsx";
import { useConfirm } from "~/components/use-confirm.tsx";
import { deleteAccount, deletionEmail } from "~/lib/account/security.ts";
import { isTrial } from "~/lib/flags.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { goToSignIn } from "~/lib/session/leave.ts";
import { SettingsSection } from "./settings-section.tsx";
import type { Work } from "./use-work.ts";

interface DeleteAccountProps {
  email: string;
  hasPassword: boolean;
  work: Work;
}

export function DeleteAccount({ email, hasPassword, work }: DeleteAccountProps) {
  const [password, setPassword] = useState("");
  const [problem, setProblem] = useState("");
  const [passwordMistake, setPasswordMistake] = useState("");
  const { confirm, dialog } = useConfirm();

  async function submit(submission: FormEvent) {
    submission.preventDefault();
    if (work.isRunning) return;
    setProblem("");
    setPasswordMistake("");
    if (hasPassword && password === "") return setPasswordMistake("Enter your password to confirm.");
    if (!(await confirm(DELETION_QUESTION))) return;
    await work.run("delete", remove);
  }
  async function remove() {
    const outcome = await deleteAccount(hasPassword ? password : undefined);
    if (outcome.ok) return goToSignIn({ message: "Your account has been deleted.", tone: "success" });
    if (outcome.reason === "wrong_password") return setPasswordMistake(outcome.message);
    setProblem(outcome.message);
    if (outcome.reason === "reauth" || isTrial()) return;
    const isUnknown = outcome.reason === "unanswered";
    const title = isUnknown ? "Your account may have been deleted" : "Your account was not deleted";
    await offerEmail(title, outcome.message);
  }
  async function offerEmail(title: string, message: string) {
    const wantsEmail = await confirm({
      title,
      description: `${message} You can also email ${SUPPORT_EMAIL} and we will delete it for you.`,
      confirmLabel: "Write the email",
    });
    if (wantsEmail) openOutside(deletionEmail(email));
  }
  return (
    <SettingsSection
      title="Delete account"
      description="Removes your account and everything in it, permanently. If you only want to clear this computer, use Storage & data instead."
    >
      <form noValidate className="grid justify-items-start gap-3.5" onSubmit={submit}>
        {hasPassword ? (
          <Field label="Your password" error={passwordMistake} className="w-full">
            <PasswordInput
              autoComplete="current-password"
              value={password}
              onChange={(event) => setPassword(event.target.value)}
            />
          </Field>
        ) : (
          <p>If you signed in more than 15 minutes ago, we will ask you to sign in again first.</p>
        )}
        <FormError>{problem}</FormError>
        <Action
          type="submit"
          kind="secondary"
          className="text-destructive"
          {...work.stateOf("delete", "Deleting…")}
        >
          Delete my account
        </Action>
      </form>
      {dialog}
    </SettingsSection>
  );
}

const DELETION_QUESTION = {
  title: "Delete your account for good?",
  description:
    "Your account, profile and study history are deleted, and you are signed out here. Your progress on this computer goes with them. This cannot be undone.",
  confirmLabel: "Delete my account",
  destructive: true,
};
