import { useState } from "react";
import { TypedAnswer } from "~/components/learn/typed-answer.tsx";
import { isNumberRight, numberAskedIn, textOf } from "~/lib/lessons/activity-answers.ts";
import { promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, CheckButton } from "./activity.tsx";

/** A question whose answer is a number. */
export function NumericActivity({ content, onDone }: ActivityProps) {
  const [typed, setTyped] = useState("");
  const [isChecked, setChecked] = useState(false);
  const asked = numberAskedIn(content);
  const correct = isNumberRight(typed, asked);
  const { fromUnit, toUnit } = content;
  return (
    <ActivityFrame
      heading={promptOf(content)}
      verdict={isChecked ? correct : undefined}
      explanation={correct ? undefined : `The answer is ${`${asked.target} ${asked.unit}`.trim()}.`}
      action={
        <CheckButton
          isChecked={isChecked}
          isComplete={typed.trim() !== ""}
          onCheck={() => setChecked(true)}
          onContinue={() => onDone({ correct })}
        />
      }
    >
      {typeof fromUnit === "string" && (
        <p className="text-muted-foreground">
          Convert from {fromUnit} to {textOf(toUnit)}
        </p>
      )}
      <TypedAnswer
        autoFocus
        text={typed}
        unit={asked.unit}
        marked={isChecked ? { correct } : undefined}
        onChange={setTyped}
      />
    </ActivityFrame>
  );
}
