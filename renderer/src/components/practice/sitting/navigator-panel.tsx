import "./navigator-panel.css";
import clsx from "clsx";
import { Flag } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Progress } from "~/components/progress.tsx";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentQuestions } from "~/lib/practice/sitting/sitting.ts";
import { isAnswerCorrect, isAnswered, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { useCounts, usePlayer } from "./use-player.ts";

interface NavigatorPanelProps {
  player: Player;
  onMove?: () => void;
}

/** The progress in the subject, with a button for each question. */
export function NavigatorPanel({ player, onMove }: NavigatorPanelProps) {
  const { answered, total, flagged } = useCounts(player);
  const questions = usePlayer(player, ({ sitting }) => currentQuestions(sitting));
  const { subIdx, qIdx } = usePlayer(player, ({ sitting }) => sitting.position);
  const isMarked = usePlayer(player, ({ sitting }) => sitting.session.instantCorrections);
  const progress = `${answered} of ${total} answered`;
  const thenClose = (move: () => void) => () => {
    move();
    onMove?.();
  };
  return (
    <div className={clsx("flex min-h-full flex-col gap-3", isMarked && "marked")}>
      <p className="label tabular-nums">{progress}</p>
      <Progress value={total && (100 * answered) / total} label={progress} />
      {flagged > 0 && (
        <Action kind="secondary" compact onClick={thenClose(player.goToNextFlagged)}>
          <Flag size={16} />
          {flagged} flagged — go to next
        </Action>
      )}
      <div className="question-cells">
        {questions.map((question, at) => {
          const state = at === qIdx ? "current" : cellState(question);
          return (
            <button
              key={question.id}
              type="button"
              aria-label={`Question ${at + 1}, ${state}${question.flagged ? ", flagged" : ""}`}
              className={state}
              onClick={thenClose(() => player.goToQuestion(subIdx, at))}
            >
              {at + 1}
              {question.flagged && <i />}
            </button>
          );
        })}
      </div>
      <ul className="cell-legend">
        <li>
          <b className="current" /> Current
        </li>
        <li>
          <b className="answered" /> Answered
        </li>
        <li>
          <b /> Not answered
        </li>
        <li>
          <i /> Flagged
        </li>
      </ul>
    </div>
  );
}

function cellState(question: StoredQuestion) {
  if (!isAnswered(question)) return "unanswered";
  if (!question.locked) return "answered";
  return isAnswerCorrect(question) ? "correct" : "incorrect";
}
