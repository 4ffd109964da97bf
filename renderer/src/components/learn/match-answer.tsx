import clsx from "clsx";
import { useId, useMemo } from "react";
import type { QuestionOf } from "#common/learn/questions.ts";
import { Each } from "~/components/each.tsx";
import { Select } from "~/components/select.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";
import { chosenFor } from "~/lib/learn/questions/grading.ts";
import { scrambled } from "~/lib/learn/questions/seeded-order.ts";
import { Rich } from "./rich.tsx";

interface MatchAnswerProps {
  question: QuestionOf<"match">;
  seed: string;
  /** The selected right text for each left one. */
  chosen: Record<string, string>;
  isSettled: boolean;
  onChange: (chosen: Record<string, string>) => void;
}

/** A list for each text on the left, to select its partner. */
export function MatchAnswer({ question, seed, chosen, isSettled, onChange }: MatchAnswerProps) {
  const id = useId();
  const choices = useMemo(() => {
    const partners = question.pairs.map(({ right }) => right);
    return scrambled(partners, seed + question.id).map((right) => ({ id: right, label: plain(right) }));
  }, [question, seed]);
  return (
    <ul className="grid gap-2">
      <Each of={question.pairs}>
        {({ left, right }, at) => {
          const partner = chosenFor(left, chosen) ?? "";
          const isRight = partner === right;
          return (
            <li className={clsx("option match-row", isSettled && (isRight ? "right" : "wrong"))}>
              <label htmlFor={`${id}-${at}`}>
                <Rich md={left} />
              </label>
              <Select
                id={`${id}-${at}`}
                placeholder="Choose…"
                items={choices}
                value={partner}
                disabled={isSettled}
                onChange={(partner) => onChange({ ...chosen, [left]: partner })}
              />
              {isSettled && !isRight && <small>Right match: {plain(right)}</small>}
            </li>
          );
        }}
      </Each>
    </ul>
  );
}
