import { RichText } from "~/components/rich-text.tsx";
import type { Player } from "~/lib/tests/player.ts";
import { currentQuestion } from "~/lib/tests/sitting.ts";
import { isAnswerCorrect, type StoredQuestion } from "~/lib/tests/stored-question.ts";
import type { QuestionGroup } from "../../../../../common/records.ts";
import { AnswerFeedback, ClassicFeedback } from "../answer-feedback.tsx";
import { OptionList } from "../option-list.tsx";
import { QuestionImages } from "../question-images.tsx";
import { ClassicHeading, QuestionHeading } from "./question-heading.tsx";
import { usePlayer } from "./use-player.ts";

interface QuestionPaneProps {
  player: Player;
  isNewer?: boolean;
  canFlag?: boolean;
}

/** The current question, beside its passage when it has one. */
export function QuestionPane({ player, isNewer, canFlag }: QuestionPaneProps) {
  const question = usePlayer(player, ({ sitting }) => currentQuestion(sitting));
  if (!question) return null;
  const passage = question.group?.body ? question.group : null;
  const Heading = isNewer ? QuestionHeading : ClassicHeading;
  return (
    <div className="question-pane">
      {passage && <Passage key={passage.id} passage={passage} />}
      {/* A new question begins at its top. */}
      <section key={question.id} aria-label="Question" className="asked">
        <div>
          <Heading player={player} question={question} canFlag={canFlag} />
          <RichText as="div" mode="html" className="question">
            {question.text}
          </RichText>
          <QuestionImages value={question.image} />
          <div className="mt-3.5">
            <OptionList
              question={question}
              onChoose={player.chooseOption}
              marking={isNewer ? "words" : "marks"}
            />
          </div>
          <div aria-live="polite">
            {question.locked && <Feedback question={question} isNewer={isNewer} />}
          </div>
        </div>
      </section>
    </div>
  );
}

const Passage = ({ passage }: { passage: QuestionGroup }) => (
  <section aria-label="Passage" className="passage">
    {passage.instructions && (
      <RichText as="p" className="label mb-2.5">
        {passage.instructions}
      </RichText>
    )}
    <RichText as="div" mode="html" className="reading whitespace-pre-line">
      {passage.body}
    </RichText>
    <QuestionImages value={passage.imageUrl} />
  </section>
);

function Feedback({ question, isNewer }: { question: StoredQuestion; isNewer?: boolean }) {
  const Marked = isNewer ? AnswerFeedback : ClassicFeedback;
  return (
    <Marked
      isRight={isAnswerCorrect(question)}
      rightLetter={question.correctAnswer.toUpperCase()}
      explanation={question.explanation}
    />
  );
}
