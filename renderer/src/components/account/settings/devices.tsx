import { type AccountSecurity, account } from "#common/api/account.ts";
import { momentInWords } from "#common/dates-and-numbers.ts";
import { Action } from "~/components/action.tsx";
import { useConfirm } from "~/components/use-confirm.tsx";
import { signOut } from "~/lib/account/sign-out.ts";
import { call } from "~/lib/api/call.ts";
import { apiErrorText } from "~/lib/api/error-text.ts";
import { tell } from "~/lib/tell.ts";
import { useLogOut } from "../use-log-out.ts";
import { SettingsInfoRow, SettingsSection } from "./settings-section.tsx";
import type { Work } from "./use-work.ts";

interface DevicesProps {
  session: AccountSecurity["currentSession"];
  work: Work;
}

/** Lists the devices where the account is signed in, with buttons to sign out. */
export function Devices({ session, work }: DevicesProps) {
  const { confirm, dialog } = useConfirm();
  const { logOut, dialog: logOutDialog } = useLogOut();

  async function signOutEverywhere() {
    const isSure = await confirm({
      title: "Sign out everywhere?",
      description:
        "Every phone and computer signed in to your account is signed out, including this one. Downloaded subjects stay here.",
      confirmLabel: "Sign out everywhere",
      destructive: true,
    });
    if (isSure) await work.run("everywhere", endAllSessions);
  }
  return (
    <SettingsSection
      title="Devices"
      description="If you lost a phone or shared your password, sign out everywhere."
    >
      {session && (
        <div className="surface mb-3">
          <SettingsInfoRow
            label={session.isThisDevice ? "This computer" : session.device || "Another device"}
            value={["Signed in", momentInWords(session.startedAt)].join(" ").trim()}
          />
        </div>
      )}
      <div className="flex flex-wrap gap-2.5">
        <Action kind="secondary" onClick={logOut}>
          Log out
        </Action>
        <Action
          kind="secondary"
          className="text-destructive"
          {...work.stateOf("everywhere", "Signing out…")}
          onClick={signOutEverywhere}
        >
          Sign out everywhere
        </Action>
      </div>
      {dialog}
      {logOutDialog}
    </SettingsSection>
  );
}

async function endAllSessions() {
  try {
    await call(account.signOutEverywhere, { body: {} });
  } catch (failure) {
    tell.error(apiErrorText(failure, "We could not sign out your devices. Please try again."));
    return;
  }
  signOut();
}
