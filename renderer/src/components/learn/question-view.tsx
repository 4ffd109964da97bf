import "./question.css";
import { ChevronRight, Lightbulb } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { blankAnswer, isComplete } from "~/lib/learn/questions/working-answer.ts";
import { AnswerArea } from "./answer-area.tsx";
import { Blocks } from "./blocks.tsx";
import { FigureView } from "./figure/figure-view.tsx";
import { Rich } from "./rich.tsx";
import { Verdict } from "./verdict.tsx";

interface QuestionViewProps {
  q: LessonQuestion;
  /** Seed for the initial order of items to sort or match. */
  seed: string;
  /** "retry" after a wrong answer with a try left; "settled" if no more answers are accepted. */
  status: "asking" | "retry" | "settled";
  /** The initial answer. Change the component's key to start again. */
  given: LessonAnswer | null;
  correct: boolean;
  /** Feedback on the answer, in inline markup. */
  feedback: string | null;
  /** How many of the question's hints are shown. */
  hintsUsed: number;
  /** A short label above the question. */
  badge?: string;
  /** Shows one more hint. */
  onHint?: (() => void) | null;
  /** Handles a complete answer. Returns false if it can't be marked. */
  onAnswer: (answer: LessonAnswer) => boolean;
  /** Opens the step that teaches the answer. */
  onReview?: () => void;
  /** Title of that step. */
  reviewTitle?: string;
}

/** Shows a question with its answer and feedback. The caller marks the answers. */
export function QuestionView(props: QuestionViewProps) {
  const { q, seed, status, given, correct, hintsUsed, badge, onHint, onAnswer } = props;
  const [answer, setAnswer] = useState(() => (given?.mode === q.mode ? given : blankAnswer(q, seed)));
  const [message, setMessage] = useState<string>();
  const hints = q.hints ?? [];
  const isSettled = status === "settled";

  function check() {
    if (isSettled) return;
    if (!isComplete(q, answer)) setMessage(INCOMPLETE[q.mode] ?? "Choose or type an answer first.");
    else setMessage(onAnswer(answer) ? undefined : (UNREADABLE[q.mode] ?? "Check your answer."));
  }

  return (
    <div className="asked" data-acts-on={status}>
      {badge && <p className="label text-muted-foreground">{badge}</p>}
      <p className="question">
        <Rich md={q.stem} />
      </p>
      {q.figure && <FigureView figure={q.figure} alt={q.figureAlt ?? ""} />}
      <AnswerArea
        question={q}
        seed={seed}
        answer={answer}
        marked={isSettled ? { correct } : undefined}
        onChange={(changed) => {
          setAnswer(changed);
          setMessage(undefined);
        }}
        onSubmit={check}
      />
      <ul aria-live="polite" className="grid gap-2">
        <Each of={hints.slice(0, hintsUsed)}>
          {(hint) => (
            <li className="flex gap-2.5">
              <Lightbulb size={20} className="mt-0.75 text-warning" />
              <Rich md={hint} />
            </li>
          )}
        </Each>
      </ul>
      {message && (
        <p role="alert" className="text-destructive">
          {message}
        </p>
      )}
      <Feedback {...props} />
      {!isSettled && (
        <div className="flex flex-wrap items-center gap-2">
          <Action onClick={check}>Check answer</Action>
          {onHint && hintsUsed < hints.length && (
            <Action kind="quiet" data-acts-on={hintsUsed} onClick={onHint}>
              <Lightbulb size={20} />
              {hintsUsed === 0 ? "Hint" : "Another hint"}
            </Action>
          )}
        </div>
      )}
    </div>
  );
}

const INCOMPLETE: Partial<Record<LessonQuestion["mode"], string>> = { match: "Match every item first." };
const UNREADABLE: Partial<Record<LessonQuestion["mode"], string>> = {
  number: "Type a number, like 8, −3 or 3/4.",
};

function Feedback({ q, status, correct, feedback, onReview, reviewTitle }: QuestionViewProps) {
  const area = useRef<HTMLDivElement>(null);
  const before = useRef(status);
  useEffect(() => {
    if (status === before.current) return;
    before.current = status;
    // The pressed button has disappeared, so the focus moves to the feedback.
    if (isFocusLost()) area.current?.focus({ preventScroll: true });
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    area.current?.scrollIntoView({ block: "nearest", behavior: isStill ? "instant" : "smooth" });
  }, [status]);

  return (
    <div ref={area} tabIndex={-1} aria-live="polite" className="feedback">
      {status === "retry" && <SecondTry feedback={feedback} />}
      {status === "settled" && (
        <>
          <Verdict isRight={correct}>
            {feedback ? <Rich md={feedback} /> : !correct && "Compare your answer with the solution below."}
          </Verdict>
          {q.solution && (
            <details open={!correct}>
              <summary className="label text-muted-foreground">
                <ChevronRight size={18} />
                Solution
              </summary>
              <Blocks blocks={q.solution} />
            </details>
          )}
          {!correct && onReview && (
            <button type="button" className="link justify-self-start" onClick={onReview}>
              Go back to “{reviewTitle}”
            </button>
          )}
        </>
      )}
    </div>
  );
}

const isFocusLost = () =>
  document.activeElement === document.body || document.activeElement?.matches(":disabled");

const SecondTry = ({ feedback }: { feedback: string | null }) => (
  <div className="notice warm">
    <p className="font-semibold text-warning">
      {feedback ? "Not yet. Read this, then try once more." : "Not yet. Try once more."}
    </p>
    <p>{feedback ? <Rich md={feedback} /> : "Check each step, or take a hint."}</p>
  </div>
);
