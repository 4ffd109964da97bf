import clsx from "clsx";
import { ChevronRight } from "lucide-react";
import { type PropsWithChildren, type ReactNode, useEffect, useRef } from "react";
import { Action } from "~/components/action.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Verdict } from "~/components/learn/verdict.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { feedback } from "~/lib/feedback.ts";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { ItemContent } from "~/lib/lessons/item-kinds.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { keepEquations } from "~/lib/rich-text/units.ts";
import { titleFace } from "~/lib/words/title-face.ts";

export interface ActivityProps {
  content: ItemContent;
  /** Called once, when the student continues to the next activity. */
  onDone: (result: ItemResult) => void;
}

interface ActivityFrameProps extends PropsWithChildren {
  heading: string;
  /** True if the heading is markdown. */
  isMarkdown?: boolean;
  image?: string;
  /** True if the answer was right; undefined before there is one. */
  verdict?: boolean;
  explanation?: string;
  /** The activity's main button. */
  action?: ReactNode;
}

/** The layout of every activity: a heading, the task and the feedback. */
export const ActivityFrame = (props: ActivityFrameProps) => (
  <>
    <div className="activity">
      {props.heading && (
        <h1 className={clsx("title", titleFace(props.heading))}>
          {props.isMarkdown ? (
            <RichText mode="markdown">{props.heading}</RichText>
          ) : (
            keepEquations(props.heading)
          )}
        </h1>
      )}
      {props.image && <img src={props.image} alt="" loading="lazy" className="activity-image" />}
      {props.children}
      <AnswerFeedback verdict={props.verdict} explanation={props.explanation} />
    </div>
    {props.action}
  </>
);

function AnswerFeedback({ verdict, explanation }: Pick<ActivityFrameProps, "verdict" | "explanation">) {
  const area = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (verdict === undefined) return;
    feedback(verdict ? "answer.correct" : "answer.incorrect");
    area.current?.scrollIntoView({ block: "nearest" });
  }, [verdict]);

  return (
    <div ref={area} role="status" className="answer-feedback">
      {verdict !== undefined && (
        <>
          <Verdict isRight={verdict}>{explanation}</Verdict>
          <p className="note mt-1.5">
            Press <Kbd>Enter</Kbd> to continue
          </p>
        </>
      )}
    </div>
  );
}

interface ActivityButtonProps extends PropsWithChildren {
  disabled?: boolean;
  onPress: () => void;
}

/** The main button of every activity, always in the same place. Enter presses it wherever the focus is. */
export function ActivityButton({ disabled, onPress, children }: ActivityButtonProps) {
  usePageKeys({ Enter: !disabled && onPress }, { whileTyping: true });
  return (
    <Action disabled={disabled} className="activity-button" onClick={onPress}>
      {children}
    </Action>
  );
}

const CONTINUE = (
  <>
    Continue
    <ChevronRight size={20} />
  </>
);

export const ContinueButton = (props: Omit<ActivityButtonProps, "children">) => (
  <ActivityButton {...props}>{CONTINUE}</ActivityButton>
);

interface CheckButtonProps {
  isChecked: boolean;
  isComplete: boolean;
  onCheck: () => void;
  onContinue: () => void;
}

/** One button that first checks the answer and then continues, so that the focus stays on it. */
export const CheckButton = ({ isChecked, isComplete, onCheck, onContinue }: CheckButtonProps) => (
  <ActivityButton disabled={!isComplete} onPress={isChecked ? onContinue : onCheck}>
    {isChecked ? CONTINUE : "Check"}
  </ActivityButton>
);
