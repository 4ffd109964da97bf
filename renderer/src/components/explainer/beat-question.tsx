import clsx from "clsx";
import type { BeatCheck } from "#common/api/tutor.ts";
import { Each } from "~/components/each.tsx";
import { Rich } from "~/components/learn/rich.tsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";

interface BeatQuestionProps {
  check: BeatCheck;
  /** The place of the chosen option. */
  answer: number | undefined;
  onAnswer: (answer: number) => void;
}

/** A question in the middle of a lesson. There is one try, and nobody keeps a record of it. */
export function BeatQuestion({ check, answer, onAnswer }: BeatQuestionProps) {
  const isAnswered = answer !== undefined;
  const markOf = (option: number) => {
    if (!isAnswered) return undefined;
    if (option === check.answer) return "right";
    return option === answer ? "wrong" : undefined;
  };
  return (
    <section className="mt-4">
      <p className="strong mb-3">
        <Rich md={check.question} />
      </p>
      <div role="radiogroup" aria-label={plain(check.question)} className="grid gap-2">
        <Each of={check.options}>
          {(text, option) => {
            const mark = markOf(option);
            return (
              // biome-ignore lint/a11y/useSemanticElements: the arrow keys lead through the lesson
              <button
                type="button"
                role="radio"
                aria-checked={option === answer}
                disabled={isAnswered}
                className={clsx("option", mark ?? (isAnswered && "dim"))}
                onClick={() => onAnswer(option)}
              >
                <Lozenge state={mark}>{mark ? MARKS[mark] : String.fromCharCode(65 + option)}</Lozenge>
                <span className="min-w-0">
                  <Rich md={text} />
                </span>
              </button>
            );
          }}
        </Each>
      </div>
      <p aria-live="polite" className="mt-3">
        {isAnswered && <Rich md={check.explain} />}
      </p>
    </section>
  );
}

const MARKS = { right: "Right answer", wrong: "Your answer" };
