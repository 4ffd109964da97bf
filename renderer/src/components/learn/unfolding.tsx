import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from "react";
import type { BlockOf } from "#common/learn/blocks.ts";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { Rich } from "./rich.tsx";

/**
 * Counts worked examples with hidden lines. Pages with a "Continue" button use it to make "Next line" the primary
 * button until the answer is shown.
 */
export const CoveredExamples = createContext<((change: (count: number) => number) => void) | null>(null);

/** Shows a solution line by line, so that the student can think about the next line first. */
export function WorkedExample({ example: { problem, steps, answer } }: { example: BlockOf<"worked"> }) {
  const [shown, setShown] = useState(1);
  const isUnfolding = shown <= steps.length;
  const count = useContext(CoveredExamples);
  useLayoutEffect(() => {
    if (!isUnfolding || !count) return;
    count((covered) => covered + 1);
    return () => count((covered) => covered - 1);
  }, [isUnfolding, count]);
  return (
    <section aria-label="Worked example" className="worked">
      <p>
        <Rich md={problem} />
      </p>
      <ol aria-live="polite">
        <Each of={steps.slice(0, shown)}>
          {(step, at) => (
            <li>
              <Lozenge>{at + 1}</Lozenge>
              <div className="min-w-0">
                <p className="worked-line">
                  <Rich md={step.do} />
                </p>
                <p className="body text-muted-foreground">
                  <Rich md={step.why} />
                </p>
              </div>
            </li>
          )}
        </Each>
      </ol>
      {isUnfolding ? (
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <Action
            kind={count ? "primary" : "secondary"}
            data-acts-on={shown}
            onClick={() => setShown(shown + 1)}
          >
            {shown === steps.length ? "Show the answer" : "Next line"}
          </Action>
          <span className="note">Work out the next line in your head first.</span>
        </div>
      ) : (
        <p aria-live="polite" className="font-semibold">
          Answer: <Rich md={answer} />
        </p>
      )}
    </section>
  );
}

/** A question to think about, with an answer that can be shown. */
export function Reveal({ prompt, children }: { prompt: string; children: ReactNode }) {
  const [isShown, setShown] = useState(false);
  return (
    <div className="grid gap-3.5">
      <p>
        <Rich md={prompt} />
      </p>
      {!isShown && (
        <Action kind="secondary" className="justify-self-start" onClick={() => setShown(true)}>
          I have an answer. Show me
        </Action>
      )}
      <div aria-live="polite" className="empty:absolute">
        {isShown && children}
      </div>
    </div>
  );
}
