import { RichText } from "~/components/rich-text.tsx";
import { splitLeadSentence } from "~/lib/practice/sitting/lead-sentence.ts";
import { explanationTablesToHtml } from "~/lib/rich-text/explanation-tables.ts";

const NO_EXPLANATION = "There is no explanation for this question yet.";

interface AnswerFeedbackProps {
  isRight: boolean;
  /** Letter of the right option, as the student sees it. */
  rightLetter: string;
  explanation: string;
}

/** The result of an answer with its explanation. */
export function AnswerFeedback({ isRight, rightLetter, explanation }: AnswerFeedbackProps) {
  return (
    <div className="mt-4">
      <h2 className="lead">{isRight ? "Right." : `Not quite. The answer is ${rightLetter}.`}</h2>
      <Explanation>{explanation}</Explanation>
    </div>
  );
}

export function Explanation({ children }: { children: string }) {
  if (!children) return <p className="reading">{NO_EXPLANATION}</p>;
  const { lead, rest } = splitLeadSentence(explanationTablesToHtml(children));
  return (
    <>
      {lead && (
        <RichText as="p" mode="html" className="reading font-semibold">
          {lead}
        </RichText>
      )}
      <RichText as="div" mode="html" className="reading">
        {rest}
      </RichText>
    </>
  );
}

export const ClassicFeedback = ({ isRight, rightLetter, explanation }: AnswerFeedbackProps) => (
  <div className="notice mt-4 border">
    <p className="strong">
      {isRight ? "Correct." : "Not quite."} The answer is {rightLetter}.
    </p>
    <RichText as="div" mode="html" className="reading mt-1">
      {explanationTablesToHtml(explanation) || NO_EXPLANATION}
    </RichText>
  </div>
);
