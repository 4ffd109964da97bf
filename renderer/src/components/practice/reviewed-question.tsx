import type { QuestionGroup } from "#common/records.ts";
import { RichText } from "~/components/rich-text.tsx";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { Explanation } from "./answer-feedback.tsx";
import { OptionList } from "./option-list.tsx";
import { QuestionImages } from "./question-images.tsx";

interface ReviewedQuestionProps {
  question: StoredQuestion;
  /** Without it the question stands as it was asked. */
  showsAnswer?: boolean;
}

/** A question to be read: what was right, what the student chose, and why. */
export const ReviewedQuestion = ({ question, showsAnswer = true }: ReviewedQuestionProps) => (
  <>
    <FoldedPassage passage={question.group} />
    <RichText as="div" mode="html" className="question">
      {question.text}
    </RichText>
    <QuestionImages value={question.image} />
    <div className="mt-3.5">
      <OptionList question={{ ...question, locked: showsAnswer }} marking="review" />
    </div>
    {showsAnswer && (
      <section className="mt-4.5 border-t pt-4">
        {question.explanation && <h3 className="label mb-1.5">Explanation</h3>}
        <Explanation>{question.explanation}</Explanation>
      </section>
    )}
  </>
);

/** Of a question that stands among others: most have been read before. */
export const FoldedPassage = ({ passage }: { passage?: QuestionGroup | null }) =>
  passage?.body && (
    <details className="notice mb-4 border">
      <summary className="strong">Read the passage</summary>
      <RichText as="div" mode="html" className="reading mt-2 whitespace-pre-line">
        {passage.body}
      </RichText>
    </details>
  );
