import { useLayoutEffect, useRef } from "react";
import type { QuestionGroup } from "#common/records.ts";
import { RichText } from "~/components/rich-text.tsx";
import { questionPreview } from "~/lib/practice/question-preview.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentQuestion } from "~/lib/practice/sitting/sitting.ts";
import { isAnswerCorrect } from "~/lib/practice/stored-question.ts";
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

/**
 * The current question, beside its passage when it has one. Each part follows what it shows by itself, so
 * that an answer draws the options anew and nothing else.
 */
export function QuestionPane({ player, isNewer, canFlag }: QuestionPaneProps) {
  const id = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.id);
  const passage = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.group);
  const Heading = isNewer ? QuestionHeading : ClassicHeading;
  return (
    <div className="question-pane">
      <QuestionAnnouncement player={player} />
      {passage?.body && <Passage key={passage.id} passage={passage} />}
      {/* A new question begins at its top. */}
      <section key={id} aria-label="Question" className="asked">
        <div>
          <Heading player={player} canFlag={canFlag} />
          <Asked player={player} />
          <Answering player={player} isNewer={isNewer} />
        </div>
      </section>
    </div>
  );
}

/** For whoever stands on "Next", and would not hear that it did anything. */
function QuestionAnnouncement({ player }: { player: Player }) {
  const text = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.text);
  return (
    <p role="status" className="sr-only">
      {text && questionPreview(text)}
    </p>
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

function Asked({ player }: { player: Player }) {
  const text = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.text);
  const image = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.image);
  return (
    <>
      <RichText as="div" mode="html" className="question">
        {text}
      </RichText>
      <QuestionImages value={image} />
    </>
  );
}

function Answering({ player, isNewer }: QuestionPaneProps) {
  const question = usePlayer(player, ({ sitting }) => currentQuestion(sitting));
  const feedback = useSeenWhenMarked(question?.locked);
  if (!question) return null;
  const Feedback = isNewer ? AnswerFeedback : ClassicFeedback;
  return (
    <>
      <div className="mt-3.5">
        <OptionList
          question={question}
          onChoose={player.chooseOption}
          marking={isNewer ? "words" : "marks"}
        />
      </div>
      <div ref={feedback} aria-live="polite" className="scroll-mb-5">
        {question.locked && (
          <Feedback
            isRight={isAnswerCorrect(question)}
            rightLetter={question.correctAnswer.toUpperCase()}
            explanation={question.explanation}
          />
        )}
      </div>
    </>
  );
}

/** Under a long question an answer would be marked out of sight. One that was marked before stays at its top. */
function useSeenWhenMarked(isMarked = false) {
  const element = useRef<HTMLDivElement>(null);
  const wasMarked = useRef(isMarked);
  useLayoutEffect(() => {
    if (isMarked && !wasMarked.current) element.current?.scrollIntoView({ block: "nearest" });
    wasMarked.current = isMarked;
  }, [isMarked]);
  return element;
}
