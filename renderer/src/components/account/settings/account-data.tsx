import { Download } from "lucide-react";
import { messageOf } from "#common/failure.ts";
import { Action } from "~/components/action.tsx";
import { exportAccountData } from "~/lib/account/security.ts";
import { apiErrorText } from "~/lib/api/error-text.ts";
import { bridge } from "~/lib/bridge.ts";
import { tell } from "~/lib/tell.ts";
import { SettingsSection } from "./settings-section.tsx";
import type { Work } from "./use-work.ts";

export const AccountData = ({ work }: { work: Work }) => (
  <SettingsSection
    title="Your data"
    description="Your profile, your choices and your test results, as a file you keep."
  >
    <Action
      kind="secondary"
      {...work.stateOf("export", "Preparing…")}
      onClick={() => work.run("export", download)}
    >
      <Download size={20} /> Download my data
    </Action>
  </SettingsSection>
);

async function download() {
  const data = await exportAccountData().catch((failure) => {
    tell.error(apiErrorText(failure, "We could not prepare your data right now. Please try again."));
  });
  if (!data) return;
  try {
    const saved = await bridge()?.saveFile({
      data,
      defaultName: `vazuzevu-my-data-${new Date().toISOString().slice(0, 10)}.json`,
      filters: [{ name: "JSON", extensions: ["json"] }],
    });
    if (saved?.success) tell.success("Your data was saved.");
    else tell.plain("Not saved. Choose where to save the file to keep a copy.");
  } catch (failure) {
    tell.error(messageOf(failure));
  }
}
