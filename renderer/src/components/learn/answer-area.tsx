import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";
import { MatchAnswer } from "./match-answer.tsx";
import { OptionsAnswer } from "./options-answer.tsx";
import { OrderAnswer } from "./order-answer.tsx";
import { TypedAnswer } from "./typed-answer.tsx";

interface AnswerAreaProps {
  question: LessonQuestion;
  seed: string;
  answer: LessonAnswer;
  /** Set once the answer is final. */
  marked?: { correct: boolean };
  onChange: (answer: LessonAnswer) => void;
  onSubmit: () => void;
}

/** The input of a question: options, text, order or matching. */
export function AnswerArea({ question, seed, answer, marked, onChange, onSubmit }: AnswerAreaProps) {
  const isSettled = marked !== undefined;
  if (question.mode === "choice" && answer.mode === "choice") {
    return (
      <OptionsAnswer
        question={question}
        chosen={[answer.id]}
        isSettled={isSettled}
        onPress={(id) => onChange({ mode: "choice", id })}
      />
    );
  }
  if (question.mode === "multi" && answer.mode === "multi") {
    const { ids } = answer;
    const press = (id: string) =>
      onChange({ mode: "multi", ids: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id] });
    return <OptionsAnswer question={question} chosen={ids} isSettled={isSettled} onPress={press} />;
  }
  if (question.mode === "order" && answer.mode === "order") {
    return (
      <OrderAnswer
        right={question.items}
        items={answer.items}
        isSettled={isSettled}
        onChange={(items) => onChange({ mode: "order", items })}
      />
    );
  }
  if (question.mode === "match" && answer.mode === "match") {
    return (
      <MatchAnswer
        question={question}
        seed={seed}
        chosen={answer.pairs}
        isSettled={isSettled}
        onChange={(pairs) => onChange({ mode: "match", pairs })}
      />
    );
  }
  if (answer.mode === "number" || answer.mode === "text") {
    const { mode, raw } = answer;
    return (
      <TypedAnswer
        text={raw}
        unit={question.mode === "number" ? question.unit : undefined}
        marked={marked}
        onChange={(raw) => onChange({ mode, raw })}
        onSubmit={onSubmit}
      />
    );
  }
  return null;
}
