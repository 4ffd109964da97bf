import { useQuery } from "@tanstack/react-query";
import { Smartphone } from "lucide-react";
import { useState } from "react";
import { CodeField, PhoneField } from "~/components/account/phone/phone-fields.tsx";
import { Action } from "~/components/action.tsx";
import { BackButton } from "~/components/icon-button.tsx";
import { BrandHeading } from "~/components/onboarding/brand-frame.tsx";
import { OnboardingShell } from "~/components/onboarding/onboarding-shell.tsx";
import { formatPhoneForDisplay } from "~/lib/account/phone-number.ts";
import {
  beginPhoneSignIn,
  isCodeNeeded,
  type SignedInByPhone,
  verifySignInCode,
} from "~/lib/account/phone-sign-in.ts";
import { type PhoneCode, usePhoneCode } from "~/lib/account/use-phone-code.ts";
import { isTrial } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { openFirstScreen } from "./open-first-screen.ts";
import { useAttempts } from "./use-attempts.ts";

export function PhoneOtpScreen() {
  const capabilities = useQuery({ queryKey: ["sign-in-needs-code"], queryFn: isCodeNeeded, staleTime: 0 });
  const [isCodeDemanded, setCodeDemanded] = useState(false);
  const needsCode = isCodeDemanded || capabilities.data !== false;
  const [isLeaving, setIsLeaving] = useState(false);
  const { begin, giveUp } = useAttempts();

  async function finish({ isNew }: SignedInByPhone, givenUp: AbortSignal) {
    setIsLeaving(true);
    await openFirstScreen(givenUp, isNew ? pathTo("profile-complete") : undefined);
    setIsLeaving(!givenUp.aborted);
  }
  const form = usePhoneCode({
    async send(number) {
      const givenUp = begin();
      const answer = await beginPhoneSignIn(number, needsCode, () => setCodeDemanded(true), givenUp);
      if ("isNew" in answer) return void (await finish(answer, givenUp));
      return answer;
    },
    async check(number, code) {
      const givenUp = begin();
      const answer = await verifySignInCode(number, code, givenUp);
      if (!answer.ok) return answer;
      await finish(answer, givenUp);
    },
    isCodeSpent: () => true,
  });
  const phone = {
    ...form,
    changeNumber() {
      giveUp();
      form.changeNumber();
    },
  };
  const isBusy = phone.isBusy || isLeaving;
  const next = needsCode ? "Send code" : "Continue";
  return (
    <OnboardingShell>
      <div className="mb-5 flex items-center justify-between">
        <BackButton
          label="Go back"
          {...(phone.sentTo ? { onClick: phone.changeNumber } : { href: pathTo("auth-method") })}
        />
        <Smartphone size={28} className="text-primary" />
      </div>
      <form noValidate onSubmit={phone.submit}>
        {phone.sentTo ? (
          <CodeStep phone={phone} isBusy={isBusy} />
        ) : (
          <>
            <BrandHeading title={"Enter your\nphone number"}>
              {!needsCode
                ? "We'll use this to sign you in."
                : isTrial()
                  ? "No password needed. The next step shows you a 6-digit code."
                  : "No password needed. We'll text you a 6-digit code to confirm it's your number."}
            </BrandHeading>
            <div className="grid gap-4">
              <PhoneField phone={phone} />
              <Action type="submit" busy={isBusy ? "Please wait…" : capabilities.isPending && next}>
                {next}
              </Action>
            </div>
          </>
        )}
      </form>
    </OnboardingShell>
  );
}

const CodeStep = ({ phone, isBusy }: { phone: PhoneCode; isBusy: boolean }) => (
  <>
    <BrandHeading title="Enter the code">
      {phone.devCode ? "The code below is for" : "We sent a 6-digit code to"}{" "}
      {formatPhoneForDisplay(phone.sentTo)}.{" "}
      <button type="button" className="link" onClick={phone.changeNumber}>
        Change number
      </button>
    </BrandHeading>
    <div className="grid gap-4">
      <CodeField phone={phone} label="Verification code" placeholder="••••••" />
      {phone.devCode && <p className="note">Test server code: {phone.devCode}</p>}
      <Action type="submit" busy={isBusy && "Checking…"} disabled={!phone.isCodeWhole}>
        Verify
      </Action>
      <p className="note text-center">
        {phone.resendInS > 0 ? (
          `Didn't get it? You can resend in ${phone.resendInS}s`
        ) : (
          <button type="button" className="link" disabled={isBusy} onClick={phone.resend}>
            Resend code
          </button>
        )}
      </p>
    </div>
  </>
);
