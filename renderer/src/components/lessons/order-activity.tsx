import clsx from "clsx";
import { X } from "lucide-react";
import { useState } from "react";
import { shuffle } from "#common/shuffle.ts";
import { Lozenge } from "~/components/lozenge.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { correctOrderOf, isSameOrder } from "~/lib/lessons/activity-answers.ts";
import { promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, CheckButton } from "./activity.tsx";
import { digitKeys, pressAway } from "./press-keys.ts";

/** Steps need an id, because two of them may have the same text. */
interface Step {
  id: number;
  text: string;
}

/** Steps that the student puts in order by choosing one after the other. */
export function OrderActivity({ content, onDone }: ActivityProps) {
  const right = correctOrderOf(content);
  const [pool, setPool] = useState<Step[]>(() =>
    shuffle(
      right.map((text, id) => ({ id, text })),
      Math.random,
    ),
  );
  const [placed, setPlaced] = useState<Step[]>([]);
  const [isChecked, setChecked] = useState(false);
  const correct = isSameOrder(
    placed.map(({ text }) => text),
    right,
  );
  const without = (gone: Step) => (step: Step) => step.id !== gone.id;
  const place = (step: Step) => {
    setPool(pool.filter(without(step)));
    setPlaced([...placed, step]);
  };
  const takeBack = (step: Step) => {
    setPlaced(placed.filter(without(step)));
    setPool([...pool, step]);
  };
  usePageKeys(digitKeys(pool.length, (at) => pool[at] && place(pool[at])));
  return (
    <ActivityFrame
      heading={promptOf(content)}
      verdict={isChecked ? correct : undefined}
      explanation={correct ? undefined : `Correct order: ${right.join(" → ")}`}
      action={
        <CheckButton
          isChecked={isChecked}
          isComplete={placed.length === right.length}
          onCheck={() => setChecked(true)}
          onContinue={() => onDone({ correct })}
        />
      }
    >
      <ol aria-label="Your order" className="grid gap-2">
        {placed.map((step, at) => {
          const mark = isChecked ? (step.text === right[at] ? "right" : "wrong") : undefined;
          return (
            <li key={step.id} className={clsx("option", mark)}>
              <Lozenge state={mark ?? "chosen"}>
                {at + 1}
                {mark && `, ${mark}`}
              </Lozenge>
              <span className="min-w-0 flex-1">{step.text}</span>
              {!isChecked && (
                <button
                  type="button"
                  aria-label={`Remove ${step.text}`}
                  className="icon-button -my-1"
                  onClick={({ currentTarget }) => pressAway(currentTarget, () => takeBack(step))}
                >
                  <X size={20} />
                </button>
              )}
            </li>
          );
        })}
        {placed.length < right.length && (
          <li className="option waiting">
            <Lozenge>{placed.length + 1}</Lozenge>
            Pick step {placed.length + 1}
          </li>
        )}
      </ol>
      {!isChecked && (
        <ul aria-label="Steps to place" className="mt-2.5 grid gap-2">
          {pool.map((step) => (
            <li key={step.id}>
              <button
                type="button"
                className="option"
                onClick={({ currentTarget }) => pressAway(currentTarget, () => place(step))}
              >
                {step.text}
              </button>
            </li>
          ))}
        </ul>
      )}
    </ActivityFrame>
  );
}
