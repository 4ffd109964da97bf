import clsx from "clsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { type OptionState, optionLabel, optionState } from "~/lib/practice/options.ts";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";

interface OptionListProps {
  /** A locked question shows what was right and what was chosen. */
  question: Pick<StoredQuestion, "options" | "answer" | "locked" | "correctAnswer">;
  /** Without it the options are there to be read. */
  onChoose?: (option: number) => void;
  marking?: Marking;
}

/**
 * How a marked option says what it is: in words under it; by its mark, with the words for screen readers;
 * or, when a test is reviewed, by its mark and a short word at the end of the line.
 */
type Marking = "words" | "marks" | "review";

/** The options of a question, wherever one is shown. */
export function OptionList({ question, onChoose, marking = "words" }: OptionListProps) {
  const options = question.options.map((text, option) => {
    const state = optionState(question, option);
    return {
      id: optionLabel(option),
      look: clsx("option", state === "missed" ? "right" : (state !== "dim" || marking !== "review") && state),
      content: <OptionContent text={text} option={option} state={state} marking={marking} />,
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

const WORDS: Record<Marking, Partial<Record<OptionState, string>>> = {
  words: { right: "Your answer, correct", missed: "Correct answer", wrong: "Your answer" },
  marks: { right: "Correct answer", missed: "Correct answer", wrong: "Your answer, incorrect" },
  review: { right: "Correct answer", missed: "Correct answer", wrong: "Your answer" },
};

interface OptionContentProps {
  text: string;
  option: number;
  state: OptionState;
  marking: Marking;
}

function OptionContent({ text, option, state, marking }: OptionContentProps) {
  const words = WORDS[marking][state];
  const isTicked = state === "missed" && marking !== "words";
  return (
    <>
      <OptionBadge state={isTicked ? "right" : state}>{optionLabel(option)}</OptionBadge>
      <span
        className={clsx("min-w-0 flex-1", marking === "review" && "flex items-center justify-between gap-4")}
      >
        <RichText>{text}</RichText>
        {words && <small className={clsx(marking === "marks" && "sr-only")}>{words}</small>}
      </span>
    </>
  );
}

/** The letter of an option; an answer that was marked shows its mark instead. */
function OptionBadge({ state, children }: { state: OptionState; children: string }) {
  if (state === "missed") return <Lozenge className="right">{children}</Lozenge>;
  return <Lozenge state={state === "idle" || state === "dim" ? undefined : state}>{children}</Lozenge>;
}
