import { useState } from "react";
import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";
import { type GradeResult, grade } from "~/lib/learn/questions/grading.ts";
import { QuestionView } from "./question-view.tsx";

interface AskedQuestionProps {
  question: LessonQuestion;
  seed: string;
  badge?: string;
  /** Number of tries; 1 by default. */
  tries?: number;
  hasHints?: boolean;
  /** Called with the result of each try. */
  onMarked?: (result: GradeResult, answer: LessonAnswer) => void;
}

/** A single question that manages its own attempt. Change its key to ask the question again. */
export function AskedQuestion(props: AskedQuestionProps) {
  const { question, seed, badge, tries = 1, hasHints = false, onMarked } = props;
  const [attempts, setAttempts] = useState<{ answer: LessonAnswer; result: GradeResult }[]>([]);
  const [hintsUsed, setHintsUsed] = useState(0);
  const last = attempts.at(-1);
  const isSettled = last?.result.correct || attempts.length >= tries;

  function mark(answer: LessonAnswer) {
    const result = grade(question, answer);
    if (isSettled || !result.valid) return false;
    setAttempts([...attempts, { answer, result }]);
    onMarked?.(result, answer);
    return true;
  }

  return (
    <QuestionView
      q={question}
      seed={seed}
      badge={badge}
      status={isSettled ? "settled" : last ? "retry" : "asking"}
      given={last?.answer ?? null}
      correct={last?.result.correct ?? false}
      feedback={last?.result.feedback ?? null}
      hintsUsed={hintsUsed}
      onHint={hasHints ? () => setHintsUsed(hintsUsed + 1) : null}
      onAnswer={mark}
    />
  );
}
