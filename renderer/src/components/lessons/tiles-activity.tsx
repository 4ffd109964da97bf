import clsx from "clsx";
import { Undo2 } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { isSameOrder, textsOf } from "~/lib/lessons/activity-answers.ts";
import { promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, CheckButton } from "./activity.tsx";
import { digitKeys } from "./press-keys.ts";

/** An answer made of tiles. Each tile can be used more than once. */
export function TilesActivity({ content, onDone }: ActivityProps) {
  const [picked, setPicked] = useState<string[]>([]);
  const [isChecked, setChecked] = useState(false);
  const right = textsOf(content.answer);
  const tiles = textsOf(content.tiles);
  const correct = isSameOrder(picked, right);
  const add = (at: number) => setPicked((picked) => [...picked, tiles[at] ?? ""]);
  usePageKeys(isChecked ? {} : digitKeys(tiles.length, add));

  const { equation } = content;
  const mark = isChecked ? (correct ? "right" : "wrong") : undefined;
  return (
    <ActivityFrame
      heading={promptOf(content) || "Build the correct answer"}
      verdict={isChecked ? correct : undefined}
      explanation={correct ? undefined : `Answer: ${right.join(" ")}`}
      action={
        <CheckButton
          isChecked={isChecked}
          isComplete={picked.length === right.length}
          onCheck={() => setChecked(true)}
          onContinue={() => onDone({ correct })}
        />
      }
    >
      <div role="status" aria-label="Your answer">
        {typeof equation === "string" && equation ? (
          <Equation text={equation} picked={picked} mark={mark} />
        ) : (
          <p className={clsx("option flex-wrap", mark ?? (picked.length === 0 && "waiting"))}>
            {picked.length === 0 && "Tap tiles below to build your answer"}
            <Each of={picked}>{(text) => <span className="slot">{text}</span>}</Each>
          </p>
        )}
      </div>
      {!isChecked && (
        <div className="flex flex-wrap items-center gap-2">
          <Each of={tiles}>
            {(text, at) => (
              <button type="button" className="option tile" onClick={() => add(at)}>
                {text}
              </button>
            )}
          </Each>
          {picked.length > 0 && (
            <Action kind="secondary" compact className="ml-auto" onClick={() => setPicked([])}>
              <Undo2 size={18} />
              Clear
            </Action>
          )}
        </div>
      )}
    </ActivityFrame>
  );
}

interface EquationProps {
  text: string;
  picked: string[];
  mark?: string;
}

/** The equation, with the chosen tiles in its gaps. */
const Equation = ({ text, picked, mark }: EquationProps) => (
  <p className="font-mono text-question leading-10">
    <Each of={text.split("__")}>
      {(piece, at) => (
        <>
          {at > 0 && <span className={clsx("slot", mark)}>{picked[at - 1] ?? "\u00a0"}</span>}
          {piece}
        </>
      )}
    </Each>
  </p>
);
