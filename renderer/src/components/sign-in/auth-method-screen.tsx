import { Mail, Smartphone } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { BrandHeading } from "~/components/onboarding/brand-frame.tsx";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { isTrial } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { SignInFrame } from "./sign-in-frame.tsx";

/** Puts creating an account first, because most visitors of this page are new. */
export const AuthMethodScreen = () => (
  <SignInFrame>
    <BrandHeading title="New to Vazuzevu?">An account keeps your results.</BrandHeading>
    <Action href={pathTo("register")} className="mb-9 w-full">
      Create an account
    </Action>
    <Section title="I have one already">
      <Group>
        <Row
          icon={Mail}
          title="Email"
          subtitle="Sign in with your email address and password."
          href={pathTo("login")}
        />
        <Row
          icon={Smartphone}
          title="Phone"
          subtitle={isTrial() ? "Get a one-time code on the screen." : "Get a one-time code by text message."}
          href={pathTo("phone-otp")}
        />
      </Group>
    </Section>
  </SignInFrame>
);
