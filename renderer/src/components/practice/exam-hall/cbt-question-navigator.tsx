import { Check } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentQuestions, placeBeside } from "~/lib/practice/sitting/sitting.ts";
import { isAnswered } from "~/lib/practice/stored-question.ts";
import { keepInView } from "../sitting/subject-tabs.tsx";
import { usePlayer } from "../sitting/use-player.ts";

export function CbtQuestionNavigator({ player }: { player: Player }) {
  const isFirst = usePlayer(player, ({ sitting }) => placeBeside(sitting, -1) === null);
  const isLast = usePlayer(player, ({ sitting }) => placeBeside(sitting, 1) === null);
  return (
    <footer>
      <Action kind="secondary" disabled={isFirst} onClick={() => player.moveQuestion(-1)}>
        <Kbd className="key-cap max-sm:hidden">P</Kbd> Previous
      </Action>
      <div className="min-w-0 flex-1">
        <Cells player={player} />
        <ul className="hall-legend">
          <li>
            <i className="attempted" /> Attempted
          </li>
          <li>
            <i /> Not attempted
          </li>
          <li>
            <i className="current" /> Current
          </li>
        </ul>
      </div>
      <Action disabled={isLast} onClick={() => player.moveQuestion(1)}>
        Next <Kbd className="key-cap max-sm:hidden">N</Kbd>
      </Action>
    </footer>
  );
}

function Cells({ player }: { player: Player }) {
  const questions = usePlayer(player, ({ sitting }) => currentQuestions(sitting));
  const { subIdx, qIdx } = usePlayer(player, ({ sitting }) => sitting.position);
  return (
    <div className="hall-cells">
      {questions.map((question, at) => {
        const state = at === qIdx ? "current" : isAnswered(question) ? "attempted" : "not attempted";
        return (
          <button
            key={question.id}
            ref={at === qIdx ? keepInView : undefined}
            type="button"
            aria-label={`Question ${at + 1}, ${state}`}
            className={state === "not attempted" ? undefined : state}
            onClick={() => player.goToQuestion(subIdx, at)}
          >
            {at + 1}
            {state === "attempted" && <Check size={14} />}
          </button>
        );
      })}
    </div>
  );
}
