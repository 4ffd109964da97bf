import { ArrowLeft, ArrowRight } from "lucide-react";
import type { LessonStep } from "#common/learn/documents.ts";
import { Action } from "~/components/action.tsx";

interface StepFooterProps {
  step: LessonStep;
  isFirst: boolean;
  isLast: boolean;
  isDone: boolean;
  /** True while a worked example has hidden lines. */
  isCovered: boolean;
  onBack: () => void;
  onForward: () => void;
}

/** "Continue" is the primary button only if nothing is left to do in this step. */
export const StepFooter = (props: StepFooterProps) => {
  const { step, isFirst, isLast, isDone, isCovered, onBack, onForward } = props;
  return (
    <footer className="step-footer">
      <Action kind="secondary" disabled={isFirst} onClick={onBack}>
        <ArrowLeft size={20} />
        Back
      </Action>
      <span className="note flex-1 text-right">
        {!isDone &&
          (step.kind === "wrapup"
            ? "Rate your recall to finish."
            : "Answer to continue, or skip and come back.")}
      </span>
      <Action
        kind={isDone && !isCovered ? "primary" : "secondary"}
        data-acts-on={step.id}
        onClick={onForward}
      >
        {isLast ? "See how you did" : isDone ? "Continue" : "Skip for now"}
        <ArrowRight size={20} />
      </Action>
    </footer>
  );
};
