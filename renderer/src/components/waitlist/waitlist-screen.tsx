import { Sparkles } from "lucide-react";
import { type FormEvent, useState } from "react";
import { useSearchParams } from "react-router";
import { messageOf } from "#common/failure.ts";
import { Action } from "~/components/action.tsx";
import { Field, Input } from "~/components/field.tsx";
import { BrandHeading } from "~/components/onboarding/brand-frame.tsx";
import { OnboardingShell } from "~/components/onboarding/onboarding-shell.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { getUser } from "~/lib/session/session.ts";
import { joinWaitlist } from "~/lib/waitlist.ts";

export function WaitlistScreen() {
  const [address] = useSearchParams();
  const stage = address.get("stage") ?? "Early Learner";
  const [contact, setContact] = useState(() => getUser()?.phone || getUser()?.email || "");
  const [error, setError] = useState("");
  const [isJoining, setIsJoining] = useState(false);
  const navigate = useNavigate();

  async function join(submission: FormEvent) {
    submission.preventDefault();
    if (contact.trim() === "") return setError("Enter your phone number or email to join.");
    setError("");
    setIsJoining(true);
    try {
      const { referralCode, position } = await joinWaitlist(contact.trim(), stage);
      navigate(pathTo("waitlist-dashboard", { referralCode, position, stage }));
    } catch (failure) {
      setError(messageOf(failure) || "Something went wrong. Try again.");
      setIsJoining(false);
    }
  }
  return (
    <OnboardingShell>
      <Sparkles size={28} className="mb-3 text-primary" />
      <BrandHeading title={"Vazuzevu is built for\nSS3 students today"}>
        Leave your details and we'll tell you when there is {stage} content worth your time. No promises of a
        date, and nothing else sent.
      </BrandHeading>
      <form noValidate className="grid gap-4" onSubmit={join}>
        <Field label="Where we can reach you" error={error}>
          <Input
            placeholder="Phone number or email"
            value={contact}
            onChange={(event) => {
              setContact(event.target.value);
              setError("");
            }}
          />
        </Field>
        <Action type="submit" busy={isJoining && "Joining…"}>
          Join the Waitlist
        </Action>
      </form>
    </OnboardingShell>
  );
}
