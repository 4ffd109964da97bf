import { ArrowLeft, ExternalLink } from "lucide-react";
import { PARENTS_APP_URL, SCHOOLS_APP_URL } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { bridge } from "~/lib/bridge.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { OnboardingEyebrow, OnboardingShell } from "./onboarding-shell.tsx";

const ROLE_ELSEWHERE_APPS = {
  parent: {
    eyebrow: "FOR PARENTS AND GUARDIANS",
    title: "Parents have their own Vazuzevu",
    body: "Vazuzevu for Parents lets you follow your child's practice and scores and get their updates, all from your own account. This app is the one your child studies in.",
    site: PARENTS_APP_URL,
  },
  educator: {
    eyebrow: "FOR TEACHERS AND SCHOOLS",
    title: "Schools have their own Vazuzevu",
    body: "Vazuzevu for Schools lets you run classes, set exams and assignments and follow their progress. This app is the one your students study in.",
    site: SCHOOLS_APP_URL,
  },
};

/** Tells parents and teachers which application is made for them. */
export function RoleElsewhere({ visitor }: { visitor: keyof typeof ROLE_ELSEWHERE_APPS }) {
  const { eyebrow, title, body, site } = ROLE_ELSEWHERE_APPS[visitor];

  function openSite() {
    const desktop = bridge();
    if (desktop) void desktop.openExternal(site);
    else location.assign(site);
  }
  return (
    <OnboardingShell>
      <OnboardingEyebrow>{eyebrow}</OnboardingEyebrow>
      <h1 className="title">{title}</h1>
      <p className="mt-3 mb-7">{body}</p>
      <div className="grid gap-2.5">
        <Action onClick={openSite}>
          Go to {new URL(site).host} <ExternalLink size={18} />
        </Action>
        <Action kind="secondary" href={pathTo("role-selection")}>
          <ArrowLeft size={18} /> I am a student
        </Action>
      </div>
    </OnboardingShell>
  );
}
