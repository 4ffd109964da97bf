import type { BeatCheck } from "#common/api/tutor.ts";
import { Each } from "~/components/each.tsx";
import { Rich } from "~/components/learn/rich.tsx";
import { OptionButton } from "~/components/option.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";

interface BeatQuestionProps {
  check: BeatCheck;
  /** The index of the chosen option. */
  answer: number | undefined;
  onAnswer: (answer: number) => void;
}

/** A question inside a lesson. The student has one try, and the answer isn't recorded. */
export function BeatQuestion({ check, answer, onAnswer }: BeatQuestionProps) {
  const isAnswered = answer !== undefined;
  const markOf = (option: number) => {
    if (!isAnswered) return undefined;
    if (option === check.answer) return "right";
    return option === answer ? "wrong" : "dim";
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
              <OptionButton
                sign={WORDS[mark ?? "dim"] ?? String.fromCharCode(65 + option)}
                mark={mark}
                isChosen={option === answer}
                disabled={isAnswered}
                onChoose={() => onAnswer(option)}
              >
                <Rich md={text} />
              </OptionButton>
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

/** Screen-reader texts for the options' marks. */
const WORDS: Record<string, string> = { right: "Right answer", wrong: "Your answer" };
