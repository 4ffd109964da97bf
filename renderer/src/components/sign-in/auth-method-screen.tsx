import { Mail, Smartphone } from "lucide-react";
import { Link } from "~/components/link.tsx";
import { BrandHeading } from "~/components/onboarding/brand-frame.tsx";
import { Group, Row } from "~/components/page-kit.tsx";
import { pathTo } from "~/lib/pages.ts";
import { SignInFrame } from "./sign-in-frame.tsx";

export const AuthMethodScreen = () => (
  <SignInFrame>
    <BrandHeading title="How do you want to sign in?">You can change this later.</BrandHeading>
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
        subtitle="Get a one-time code by text message."
        href={pathTo("phone-otp")}
      />
    </Group>
    <p className="note mt-5 text-center">
      New to Vazuzevu?{" "}
      <Link to={pathTo("register")} className="link">
        Create an account
      </Link>
    </p>
  </SignInFrame>
);
