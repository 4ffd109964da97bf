import { useQuery, useQueryClient } from "@tanstack/react-query";
import { CircleCheck } from "lucide-react";
import { useState } from "react";
import { WHO_GETS_IN } from "#common/trial.ts";
import { Action } from "~/components/action.tsx";
import { LoadFailure } from "~/components/load-failure.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { Skeleton } from "~/components/skeleton.tsx";
import { SwitchRow } from "~/components/switch.tsx";
import {
  type AccountIdentity,
  getAccountIdentity,
  promotionalSmsOn,
  setPromotionalSms,
} from "~/lib/account/account-phone.ts";
import { formatPhoneForDisplay } from "~/lib/account/phone-number.ts";
import { whyFailed } from "~/lib/api/why-failed.ts";
import { isTrial } from "~/lib/flags.ts";
import { tell } from "~/lib/tell.ts";
import { PhoneDialog } from "../phone/phone-dialog.tsx";
import { SettingsSection } from "./settings-section.tsx";

const IDENTITY = ["account-identity"];

export function PhoneNumberSection() {
  const {
    data: identity,
    isFetching,
    refetch,
  } = useQuery({
    queryKey: IDENTITY,
    queryFn: () => getAccountIdentity(),
    staleTime: 0,
  });
  return (
    <SettingsSection
      title="Phone number"
      description={`${isTrial() ? WHO_GETS_IN : "Keeps your account safe and lets us help you sign in if you lose access."} It is never shown to anyone else.`}
    >
      {identity ? (
        <PhoneNumber identity={identity} onChanged={refetch} />
      ) : isFetching ? (
        <div role="status" aria-label="Loading">
          <Skeleton className="my-2 w-48" />
        </div>
      ) : (
        <LoadFailure onRetry={refetch}>Couldn't load your number. Check your connection.</LoadFailure>
      )}
    </SettingsSection>
  );
}

interface PhoneNumberProps {
  identity: AccountIdentity;
  onChanged: () => Promise<unknown>;
}

function PhoneNumber({ identity, onChanged }: PhoneNumberProps) {
  const { e164, verified } = identity.phone;
  return (
    <>
      {verified && e164 ? (
        <p className="strong flex items-center gap-3">
          {formatPhoneForDisplay(e164)}
          <Pill tone="right">
            <CircleCheck size={16} /> Verified
          </Pill>
        </p>
      ) : (
        <AddNumber />
      )}
      {verified && !isTrial() && <StudyTips isOn={promotionalSmsOn(identity)} onChanged={onChanged} />}
    </>
  );
}

function AddNumber() {
  const client = useQueryClient();
  const [isAdding, setIsAdding] = useState(false);
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
      <p>No number on your account yet.</p>
      <Action kind="secondary" compact onClick={() => setIsAdding(true)}>
        Add a number
      </Action>
      <PhoneDialog
        open={isAdding}
        mode="soft"
        onVerified={() => {
          setIsAdding(false);
          // Unlike a refetch, it removes the old answer, which says that there is no number.
          void client.resetQueries({ queryKey: IDENTITY });
        }}
        onDismiss={() => setIsAdding(false)}
      />
    </div>
  );
}

interface StudyTipsProps {
  isOn: boolean;
  onChanged: () => Promise<unknown>;
}

function StudyTips({ isOn, onChanged }: StudyTipsProps) {
  const [isSaving, setIsSaving] = useState(false);

  async function change(wanted: boolean) {
    if (isSaving) return;
    setIsSaving(true);
    const isDone = await setPromotionalSms(wanted);
    if (isDone) await onChanged();
    setIsSaving(false);
    if (!isDone) tell.error(whyFailed("Couldn't save that. Check your connection and try again."));
    else tell.success(wanted ? "We'll text you study tips and offers." : "No more offers by text.");
  }
  return (
    <div className="surface mt-3">
      <SwitchRow
        title="Study tips and offers by text"
        subtitle={isSaving ? "Saving…" : "Optional. Sign-in codes are always sent, whatever you choose here."}
        checked={isOn}
        onChange={change}
      />
    </div>
  );
}
