import clsx from "clsx";
import type { QuestionOf, QuestionOption } from "#common/learn/questions.ts";
import { Each } from "~/components/each.tsx";
import { Lozenge } from "~/components/lozenge.tsx";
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

/** One option or several, marked once the question is settled. */
export function OptionsAnswer({ question, chosen, isSettled, onPress }: OptionsAnswerProps) {
  const isSingle = question.mode === "choice";
  const group = { role: isSingle ? "radiogroup" : "group", "aria-label": plain(question.stem) };
  return (
    <div {...group} className="grid gap-2">
      <Each of={question.options}>
        {(option, at) => {
          const isChosen = chosen.includes(option.id);
          const state = isSettled ? markOf(option, isChosen) : isChosen ? "chosen" : undefined;
          const choice = { role: isSingle ? "radio" : "checkbox", "aria-checked": isChosen };
          return (
            <button
              type="button"
              {...choice}
              disabled={isSettled}
              className={clsx("option", state ?? (isSettled && "dim"))}
              onClick={() => onPress(option.id)}
            >
              <Lozenge state={state} className={clsx(!isSingle && "square")}>
                {WORDS[state ?? "chosen"] ?? LETTERS[at]}
              </Lozenge>
              <span className="min-w-0">
                <Rich md={option.text} />
              </span>
            </button>
          );
        }}
      </Each>
    </div>
  );
}

/** What the mark of an option says. */
const WORDS: Record<string, string> = { right: "Correct", wrong: "Your answer" };

function markOf({ correct }: QuestionOption, isChosen: boolean) {
  if (correct) return "right";
  return isChosen ? "wrong" : undefined;
}
