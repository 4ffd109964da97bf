import clsx from "clsx";
import { useId, useState } from "react";
import { Each } from "~/components/each.tsx";
import { type ChainStep, chainStepsOf, isStepRight, textOf } from "~/lib/lessons/activity-answers.ts";
import { ActivityFrame, type ActivityProps, CheckButton } from "./activity.tsx";

/** A problem with several steps, each of which has its own answer. */
export function ChainActivity({ content, onDone }: ActivityProps) {
  const steps = chainStepsOf(content);
  const [typed, setTyped] = useState(() => steps.map(() => ""));
  const [isChecked, setChecked] = useState(false);
  const correct = steps.every((step, at) => isStepRight(step, typed[at] ?? ""));
  return (
    <ActivityFrame
      heading={textOf(content.problem)}
      verdict={isChecked ? correct : undefined}
      action={
        <CheckButton
          isChecked={isChecked}
          isComplete={steps.every(({ revealed }, at) => revealed || typed[at]?.trim())}
          onCheck={() => setChecked(true)}
          onContinue={() => onDone({ correct })}
        />
      }
    >
      <ol className="grid gap-5">
        <Each of={steps}>
          {(step, at) => (
            <li>
              <StepField
                step={step}
                typed={typed[at] ?? ""}
                isChecked={isChecked}
                onType={(text) => setTyped(typed.with(at, text))}
              />
            </li>
          )}
        </Each>
      </ol>
    </ActivityFrame>
  );
}

interface StepFieldProps {
  step: ChainStep;
  typed: string;
  isChecked: boolean;
  onType: (text: string) => void;
}

function StepField({ step, typed, isChecked, onType }: StepFieldProps) {
  const { prompt, expected, revealed, explanation } = step;
  const id = useId();
  if (revealed) {
    return (
      <>
        <p>{prompt}</p>
        <p className="mt-1.5 font-mono text-primary">{expected}</p>
      </>
    );
  }
  const isRight = isStepRight(step, typed);
  return (
    <>
      <label htmlFor={id} className="block">
        {prompt}
      </label>
      <input
        id={id}
        autoComplete="off"
        spellCheck={false}
        value={typed}
        disabled={isChecked}
        className={clsx("input chain-input", isChecked && (isRight ? "right" : "wrong"))}
        onChange={({ target }) => onType(target.value)}
      />
      {isChecked && !isRight && (
        <p className="mt-1.5">
          Expected <b className="font-mono">{expected}</b>
          {explanation && ` — ${explanation}`}
        </p>
      )}
    </>
  );
}
