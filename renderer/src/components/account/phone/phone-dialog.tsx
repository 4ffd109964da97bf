import { Smartphone } from "lucide-react";
import { useId, useState } from "react";
import { WHO_GETS_IN } from "#common/trial.ts";
import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { Checkbox } from "~/components/switch.tsx";
import { requestLinkCode, verifyLinkCode } from "~/lib/account/account-phone.ts";
import { formatPhoneForDisplay } from "~/lib/account/phone-number.ts";
import { signOut } from "~/lib/account/sign-out.ts";
import { type PhoneCode, usePhoneCode } from "~/lib/account/use-phone-code.ts";
import { isTrial } from "~/lib/flags.ts";
import { tell } from "~/lib/tell.ts";
import { CodeField, PhoneField } from "./phone-fields.tsx";

interface PhoneDialogProps {
  open: boolean;
  /** With "required" the student can only add a number or sign out. */
  mode: "soft" | "required";
  onVerified: (number: string) => void;
  onDismiss: () => void;
}

/** Adds a phone number to the account after verifying it with a code. */
export function PhoneDialog({ open, mode, onVerified, onDismiss }: PhoneDialogProps) {
  const [wantsOffers, setWantsOffers] = useState(false);
  const form = useId();
  const phone = usePhoneCode({
    async send(number) {
      const answer = await requestLinkCode(number);
      if (!(answer.ok && answer.alreadyVerified)) return answer;
      onVerified(number);
    },
    async check(number, code) {
      const answer = await verifyLinkCode(number, code, wantsOffers);
      if (!answer.ok) return answer;
      tell.success(`${formatPhoneForDisplay(number)} is now on your account.`);
      onVerified(number);
    },
    isCodeSpent: ({ code }) => code === "OTP_EXPIRED" || code === "OTP_TOO_MANY_ATTEMPTS",
  });
  const isSoft = mode === "soft";
  const next = phone.sentTo ? "Confirm" : isTrial() ? "Get a code" : "Text me a code";
  return (
    <Dialog
      open={open}
      onOpenChange={isSoft ? () => phone.isBusy || onDismiss() : undefined}
      title={
        <span className="flex items-center gap-2.5">
          <Smartphone size={22} className="text-primary" /> Add your phone number
        </span>
      }
      description={phone.sentTo ? whereCodeIs(phone) : isTrial() ? WHO_GETS_IN : WHY[mode]}
      footer={
        <>
          <Action kind="secondary" disabled={phone.isBusy} onClick={isSoft ? onDismiss : signOut}>
            {isSoft ? "Not now" : "Sign out instead"}
          </Action>
          <Action
            type="submit"
            form={form}
            busy={phone.isBusy && next}
            disabled={phone.sentTo ? !phone.isCodeWhole : phone.number.trim() === ""}
          >
            {next}
          </Action>
        </>
      }
    >
      <form id={form} noValidate className="grid gap-4" onSubmit={phone.submit}>
        {phone.sentTo ? (
          <CodeStep phone={phone} />
        ) : (
          <>
            <PhoneField phone={phone} />
            {!isTrial() && (
              <Checkbox checked={wantsOffers} onChange={setWantsOffers} className="items-start">
                Text me study tips and offers (optional). You can turn this off any time in Settings.
              </Checkbox>
            )}
          </>
        )}
      </form>
    </Dialog>
  );
}

const WHY = {
  soft: "It keeps your account safe and lets us help you sign in if you ever lose access. It takes a minute.",
  required:
    "Your account needs a phone number now. It keeps your account safe and lets us help you sign in if you lose access.",
};

const whereCodeIs = ({ devCode, sentTo }: PhoneCode) =>
  devCode
    ? "Enter the 6-digit code that is shown below."
    : `Enter the 6-digit code we texted to ${formatPhoneForDisplay(sentTo)}.`;

const CodeStep = ({ phone }: { phone: PhoneCode }) => (
  <>
    <CodeField phone={phone} label="6-digit code" placeholder="123456" />
    {phone.devCode && <p className="note">Test code: {phone.devCode}</p>}
    <p className="flex flex-wrap justify-between gap-x-4 gap-y-1">
      <button type="button" className="link" onClick={phone.changeNumber}>
        Change number
      </button>
      {phone.resendInS > 0 ? (
        <span className="note">Send again in {phone.resendInS}s</span>
      ) : (
        <button type="button" className="link" disabled={phone.isBusy} onClick={phone.resend}>
          Send a new code
        </button>
      )}
    </p>
  </>
);
