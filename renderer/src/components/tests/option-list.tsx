import clsx from "clsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { type OptionState, optionLabel, optionState } from "~/lib/tests/options.ts";
import type { StoredQuestion } from "~/lib/tests/stored-question.ts";

interface OptionListProps {
  /** A locked question shows what was right and what was chosen. */
  question: Pick<StoredQuestion, "options" | "answer" | "locked" | "correctAnswer">;
  /** Without it the options are there to be read. */
  onChoose?: (option: number) => void;
  /** Marks alone say what was right; the words are for screen readers. */
  terse?: boolean;
}

/** The options of a question, wherever one is shown. */
export function OptionList({ question, onChoose, terse }: OptionListProps) {
  const options = question.options.map((text, option) => {
    const state = optionState(question, option);
    return {
      id: optionLabel(option),
      look: clsx("option", state === "missed" ? "right" : state),
      content: <OptionContent text={text} option={option} state={state} terse={terse} />,
      isChosen: question.answer === option,
      choose: () => onChoose?.(option),
    };
  });

  if (!onChoose) {
    return (
      <ul aria-label="Options" className="grid gap-2">
        {options.map(({ id, look, content }) => (
          <li key={id} className={look}>
            {content}
          </li>
        ))}
      </ul>
    );
  }
  return (
    <div role="radiogroup" aria-label="Options" className="grid gap-2">
      {options.map(({ id, look, content, isChosen, choose }) => (
        // biome-ignore lint/a11y/useSemanticElements: the arrow keys move between questions, and would change a radio's answer
        <button
          key={id}
          type="button"
          role="radio"
          aria-checked={isChosen}
          disabled={question.locked}
          className={look}
          onClick={choose}
        >
          {content}
        </button>
      ))}
    </div>
  );
}

const WORDS: Partial<Record<OptionState, { full: string; terse: string }>> = {
  right: { full: "Your answer, correct", terse: "Correct answer" },
  missed: { full: "Correct answer", terse: "Correct answer" },
  wrong: { full: "Your answer", terse: "Your answer, incorrect" },
};

interface OptionContentProps {
  text: string;
  option: number;
  state: OptionState;
  terse?: boolean;
}

function OptionContent({ text, option, state, terse }: OptionContentProps) {
  const words = WORDS[state];
  return (
    <>
      <OptionBadge state={terse && state === "missed" ? "right" : state}>{optionLabel(option)}</OptionBadge>
      <span className="min-w-0 flex-1">
        <RichText>{text}</RichText>
        {words && <small className={clsx(terse && "sr-only")}>{terse ? words.terse : words.full}</small>}
      </span>
    </>
  );
}

/** The letter of an option; an answer that was marked shows its mark instead. */
export function OptionBadge({ state, children }: { state: OptionState; children: string }) {
  if (state === "missed") return <Lozenge className="right">{children}</Lozenge>;
  return <Lozenge state={state === "idle" || state === "dim" ? undefined : state}>{children}</Lozenge>;
}
