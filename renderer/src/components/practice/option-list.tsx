import clsx from "clsx";
import { Check, X } from "lucide-react";
import { OptionButton, OptionItem } from "~/components/option.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { type OptionState, optionLabel, optionState } from "~/lib/practice/options.ts";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";

interface OptionListProps {
  /** If the question is locked, the right and the chosen option are marked. */
  question: Pick<StoredQuestion, "options" | "answer" | "locked" | "correctAnswer">;
  /** Without it, the options are read-only. */
  onChoose?: (option: number) => void;
  marking?: Marking;
}

/**
 * How options are marked: by text below, by an icon (with text for screen readers), or by an icon and a short text at
 * the end of the line, for reviews and for the list of mistakes.
 */
export type Marking = "words" | "marks" | "review" | "mistake";

/** The options of a question. Marked ones keep their letter, because explanations refer to it. */
export function OptionList({ question, onChoose, marking = "words" }: OptionListProps) {
  const options = question.options.map((text, option) => {
    const state = optionState(question, option);
    return {
      sign: <OptionSign label={optionLabel(option)} state={state} marking={marking} />,
      keepsSign: true,
      mark: markOf(state, marking),
      children: <OptionText text={text} words={WORDS[marking][state]} marking={marking} />,
    };
  });

  if (!onChoose) {
    return (
      <ul aria-label="Options" className="grid gap-2">
        {options.map((option, place) => (
          <OptionItem key={optionLabel(place)} {...option} />
        ))}
      </ul>
    );
  }
  return (
    <div role="radiogroup" aria-label="Options" className="grid gap-2">
      {options.map((option, place) => (
        <OptionButton
          key={optionLabel(place)}
          isChosen={question.answer === place}
          disabled={question.locked}
          onChoose={() => onChoose(place)}
          {...option}
        />
      ))}
    </div>
  );
}

interface OptionSignProps {
  label: string;
  state: OptionState;
  marking: Marking;
}

/** An option's letter. Once the option is marked, a tick or a cross is beside it. */
export function OptionSign({ label, state, marking }: OptionSignProps) {
  const isRight = state === "right" || (state === "missed" && marking !== "words");
  const Icon = isRight ? Check : state === "wrong" ? X : null;
  return (
    <span className="flex items-center gap-0.5">
      {Icon && <Icon size={14} />}
      {label}
    </span>
  );
}

const isReview = (marking: Marking) => marking === "review" || marking === "mistake";

function markOf(state: OptionState, marking: Marking) {
  if (state === "idle" || (state === "dim" && isReview(marking))) return undefined;
  return state === "missed" ? "right" : state;
}

const WORDS: Record<Marking, Partial<Record<OptionState, string>>> = {
  words: { right: "Your answer, correct", missed: "Correct answer", wrong: "Your answer" },
  marks: { right: "Correct answer", missed: "Correct answer", wrong: "Your answer, incorrect" },
  review: { right: "Correct answer", missed: "Correct answer", wrong: "Your answer" },
  mistake: { missed: "Correct", wrong: "Your answer" },
};

interface OptionTextProps {
  text: string;
  words: string | undefined;
  marking: Marking;
}

const OptionText = ({ text, words, marking }: OptionTextProps) => (
  <span className={clsx(isReview(marking) && "flex items-center justify-between gap-4")}>
    <RichText>{text}</RichText>
    {words && <small className={clsx(marking === "marks" && "sr-only")}>{words}</small>}
  </span>
);
