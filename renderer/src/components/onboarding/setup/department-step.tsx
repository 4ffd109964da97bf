import { BriefcaseBusiness, Feather, FlaskConical, type LucideIcon } from "lucide-react";
import { Action } from "~/components/action.tsx";
import type { Department } from "~/lib/onboarding/onboarding-config.ts";
import { BrandHeading } from "../brand-frame.tsx";
import { StepActions } from "./step-actions.tsx";

const DEPARTMENTS: { id: Department; label: string; icon: LucideIcon; accent: string; light: string }[] = [
  { id: "science", label: "Science", icon: FlaskConical, accent: "#059669", light: "#d1fae5" },
  { id: "art", label: "Arts", icon: Feather, accent: "#4f46e5", light: "#e0e7ff" },
  { id: "commercial", label: "Commercial", icon: BriefcaseBusiness, accent: "#d97706", light: "#fef3c7" },
];

interface DepartmentStepProps {
  department: Department | null;
  onChoose: (department: Department) => void;
  onBack: () => void;
  onContinue: () => void;
}

export const DepartmentStep = ({ department, onChoose, onBack, onContinue }: DepartmentStepProps) => (
  <>
    <BrandHeading title="Select Department">What's your core focus?</BrandHeading>
    <div className="grid grid-cols-3 gap-3.5">
      {DEPARTMENTS.map(({ id, label, icon: Icon, accent, light }) => (
        <button
          key={id}
          type="button"
          aria-pressed={id === department}
          className="subject department"
          style={{ "--subject": accent, "--subject-light": light }}
          onClick={() => onChoose(id)}
        >
          <i>
            <Icon size={26} />
          </i>
          {label}
        </button>
      ))}
    </div>
    <StepActions onBack={onBack}>
      <Action disabled={!department} onClick={onContinue}>
        Continue
      </Action>
    </StepActions>
  </>
);
