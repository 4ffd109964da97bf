import type { QuestionOf, QuestionOption } from "#common/learn/questions.ts";
import { Each } from "~/components/each.tsx";
import { OptionButton } from "~/components/option.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";
import { Rich } from "./rich.tsx";

interface OptionsAnswerProps {
  question: QuestionOf<"choice"> | QuestionOf<"multi">;
  /** The ids of the chosen options. */
  chosen: string[];
  isSettled: boolean;
  onPress: (id: string) => void;
}

const LETTERS = ["A", "B", "C", "D", "E", "F"];

/** Single or multiple choice. Shows the right options once the question is settled. */
export function OptionsAnswer({ question, chosen, isSettled, onPress }: OptionsAnswerProps) {
  const isSingle = question.mode === "choice";
  const group = { role: isSingle ? "radiogroup" : "group", "aria-label": plain(question.stem) };
  return (
    <div {...group} className="grid gap-2">
      <Each of={question.options}>
        {(option, at) => {
          const isChosen = chosen.includes(option.id);
          const state = isSettled ? markOf(option, isChosen) : isChosen ? "chosen" : undefined;
          return (
            <OptionButton
              role={isSingle ? "radio" : "checkbox"}
              sign={WORDS[state ?? "chosen"] ?? LETTERS[at]}
              mark={state}
              isChosen={isChosen}
              disabled={isSettled}
              onChoose={() => onPress(option.id)}
            >
              <Rich md={option.text} />
            </OptionButton>
          );
        }}
      </Each>
    </div>
  );
}

/** Texts for the marks of options. */
const WORDS: Record<string, string> = { right: "Correct", wrong: "Your answer" };

function markOf({ correct }: QuestionOption, isChosen: boolean) {
  if (correct) return "right";
  return isChosen ? "wrong" : "dim";
}
