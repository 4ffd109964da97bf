import type { QuestionGroup } from "#common/records.ts";
import { RichText } from "~/components/rich-text.tsx";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { Explanation } from "./answer-feedback.tsx";
import { OptionList } from "./option-list.tsx";
import { QuestionImages } from "./question-images.tsx";

interface ReviewedQuestionProps {
  question: StoredQuestion;
  /** If false, shows the question without its answer. */
  showsAnswer?: boolean;
}

/** A read-only question with the right and the chosen answer and the explanation. */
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

/** A collapsed passage, for lists in which it was shown before. */
export const FoldedPassage = ({ passage }: { passage?: QuestionGroup | null }) =>
  passage?.body && (
    <details className="notice mb-4 border">
      <summary className="strong">Read the passage</summary>
      <RichText as="div" mode="html" className="reading mt-2 whitespace-pre-line">
        {passage.body}
      </RichText>
    </details>
  );
