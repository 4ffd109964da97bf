import { Check, Plus, X } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { ToggleChip } from "~/components/choices.tsx";
import { Pill } from "~/components/page-kit.tsx";
import {
  COMPULSORY_SUBJECT,
  canProceedFromSubjects,
  type Department,
  SUBJECTS_DB,
  toggleSubject,
} from "~/lib/onboarding/onboarding-config.ts";
import { BrandHeading } from "../brand-frame.tsx";
import { StepActions } from "./step-actions.tsx";

interface SubjectsStepProps {
  department: Department;
  exams: string[];
  /** The maximum number of subjects. */
  cap: number;
  /** The subjects that the step began with. They are offered even if the department doesn't include them. */
  firstSubjects: string[];
  subjects: string[];
  onSubjects: (subjects: string[]) => void;
  /** Whether the other departments' subjects are shown. By default they are if the step began with one. */
  isElsewhereOpen?: boolean;
  onElsewhereOpen: (isOpen: boolean) => void;
  dailyGoalHours: number;
  onDailyGoalHours: (hours: number) => void;
  onBack: () => void;
  onFinish: () => void;
}

export function SubjectsStep(props: SubjectsStepProps) {
  const { department, exams, cap, firstSubjects, subjects, onSubjects, onBack, onFinish } = props;
  const { core, electives } = SUBJECTS_DB[department];
  const others = firstSubjects.filter((name) => ![COMPULSORY_SUBJECT, ...core].includes(name));
  const { isElsewhereOpen = others.length > 0 } = props;
  const chip = (name: string) => {
    const isChosen = subjects.includes(name);
    return (
      <ToggleChip key={name} isOn={isChosen} onClick={() => onSubjects(toggleSubject(name, subjects, cap))}>
        {isChosen ? <Check size={16} /> : <Plus size={16} className="text-muted-foreground" />} {name}
      </ToggleChip>
    );
  };
  return (
    <>
      <BrandHeading title="Your Subjects">
        {exams.length > 0
          ? `Pick what you'll study for ${exams.join(" & ")}.`
          : "Pick the subjects you'll study."}
      </BrandHeading>
      <section className="card">
        <header className="mb-3.5 flex items-center justify-between">
          <h2 className="lead">Pick Your Subjects</h2>
          <Pill tone={subjects.length === cap ? "blue" : "plain"}>
            {subjects.length}/{cap} Selected
          </Pill>
        </header>
        <div className="chips">
          <ToggleChip isOn disabled>
            <Check size={16} /> {COMPULSORY_SUBJECT} <span className="font-normal">Compulsory</span>
          </ToggleChip>
          {core.map(chip)}
        </div>
        <button
          type="button"
          aria-expanded={isElsewhereOpen}
          className="mt-4 flex w-full items-center gap-3 border-t pt-3.5 text-left"
          onClick={() => props.onElsewhereOpen(!isElsewhereOpen)}
        >
          <span className="flex-1">
            <span className="strong block">Add Outside Scope</span>
            <span className="note">Subject from other depts</span>
          </span>
          {isElsewhereOpen ? <X size={20} /> : <Plus size={20} />}
        </button>
        {isElsewhereOpen && (
          <div className="chips mt-3.5">{[...new Set([...electives, ...others])].map(chip)}</div>
        )}
      </section>
      <DailyGoal hours={props.dailyGoalHours} onChange={props.onDailyGoalHours} />
      <StepActions onBack={onBack}>
        <Action disabled={!canProceedFromSubjects(subjects.length, cap)} onClick={onFinish}>
          Finish
        </Action>
      </StepActions>
    </>
  );
}

interface DailyGoalProps {
  hours: number;
  onChange: (hours: number) => void;
}

const USUAL_HOURS = { min: 1, max: 10, step: 1 };
/** The hours that the home page offers. */
const ALL_HOURS = { min: 0.5, max: 12, step: 0.5 };

function DailyGoal({ hours, onChange }: DailyGoalProps) {
  // The range must not change while the student moves the slider.
  const [range] = useState(Number.isInteger(hours) && hours <= USUAL_HOURS.max ? USUAL_HOURS : ALL_HOURS);
  return (
    <section className="card mt-3.5 flex items-center gap-5">
      <label htmlFor="daily-goal" className="strong">
        Daily study goal
      </label>
      <input
        id="daily-goal"
        type="range"
        {...range}
        value={hours}
        className="min-w-0 flex-1 accent-primary"
        onChange={(event) => onChange(event.target.valueAsNumber)}
      />
      <output htmlFor="daily-goal" className="figure w-13 text-right text-lead">
        {hours}h
      </output>
    </section>
  );
}
