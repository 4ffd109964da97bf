import { Check } from "lucide-react";
import { type FormEvent, useEffect, useState } from "react";
import { messageOf } from "#common/failure.ts";
import { Action } from "~/components/action.tsx";
import { Field, Input } from "~/components/field.tsx";
import { loadProfileFields, saveProfileName } from "~/lib/account/profile-fields.ts";
import { askSupport } from "~/lib/support/ask-support.ts";
import { tell } from "~/lib/tell.ts";
import { PhoneNumberSection } from "./phone-number-section.tsx";
import { PictureSection } from "./picture-section.tsx";
import { SettingsSection } from "./settings-section.tsx";

export const ProfileTab = () => (
  <>
    <PictureSection />
    <NameSection />
    <PhoneNumberSection />
    <EmailSection />
  </>
);

const SAVED_MS = 2000;

function NameSection() {
  const [{ firstName, lastName }, setName] = useState(loadProfileFields);
  const [isSaved, setIsSaved] = useState(false);

  useEffect(() => {
    if (!isSaved) return;
    const timer = setTimeout(() => setIsSaved(false), SAVED_MS);
    return () => clearTimeout(timer);
  }, [isSaved]);

  function save(submission: FormEvent) {
    submission.preventDefault();
    try {
      saveProfileName(firstName, lastName);
    } catch (failure) {
      tell.error(messageOf(failure));
      return;
    }
    setName(loadProfileFields());
    setIsSaved(true);
  }
  return (
    <SettingsSection title="Name">
      <form className="grid grid-cols-2 gap-4" onSubmit={save}>
        <Field label="First name">
          <Input
            autoComplete="given-name"
            value={firstName}
            onChange={(event) => setName((name) => ({ ...name, firstName: event.target.value }))}
          />
        </Field>
        <Field label="Last name">
          <Input
            autoComplete="family-name"
            value={lastName}
            onChange={(event) => setName((name) => ({ ...name, lastName: event.target.value }))}
          />
        </Field>
        <Action type="submit" className="justify-self-start">
          {isSaved ? (
            <>
              <Check size={20} /> Saved
            </>
          ) : (
            "Save changes"
          )}
        </Action>
      </form>
    </SettingsSection>
  );
}

const EmailSection = () => (
  <SettingsSection
    title="Email"
    description={`Your account is tied to this address. If it has to change, ${askSupport()}.`}
  >
    <Input aria-label="Email" disabled readOnly value={loadProfileFields().email || "—"} />
  </SettingsSection>
);
