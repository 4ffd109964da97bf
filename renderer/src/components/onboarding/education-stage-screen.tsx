import { type LucideIcon, Zap } from "lucide-react";
import { Group, Row } from "~/components/page-kit.tsx";
import { mergeUserStats } from "~/lib/account/user-stats.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { BrandHeading } from "./brand-frame.tsx";
import { OnboardingEyebrow, OnboardingShell } from "./onboarding-shell.tsx";
import { useSetUpAccount } from "./use-set-up-account.ts";

interface Stage {
  id: string;
  label: string;
  line: string;
  icon: LucideIcon;
  /** Inactive stages are listed too, but lead to the waitlist. */
  isActive: boolean;
}

const EDUCATION_STAGES: Stage[] = [
  {
    id: "SS3",
    label: "SS3 — WAEC / JAMB",
    line: "Exam-focused preparation with countdown mode",
    icon: Zap,
    isActive: true,
  },
];

export function EducationStageScreen({ stages = EDUCATION_STAGES }) {
  const navigate = useNavigate();
  useSetUpAccount();

  function choose({ id, label, isActive }: Stage) {
    if (!isActive) return navigate(pathTo("waitlist", { stage: label }));
    mergeUserStats({ educationStage: id });
    navigate(pathTo("exam-track", { stage: id }));
  }
  return (
    <OnboardingShell activeStep="stage" wide>
      <OnboardingEyebrow>YOUR JOURNEY</OnboardingEyebrow>
      <BrandHeading title={"What class\nare you in?"}>
        Select your current level so we can personalise your content and study plan.
      </BrandHeading>
      <Group>
        {stages.map((stage, place) => (
          <div key={stage.id} className="in-turn" style={{ "--place": place, "--in-turn-delay": "40ms" }}>
            <Row
              icon={stage.icon}
              title={stage.label}
              subtitle={stage.line}
              quiet={!stage.isActive}
              onClick={() => choose(stage)}
            />
          </div>
        ))}
      </Group>
    </OnboardingShell>
  );
}
