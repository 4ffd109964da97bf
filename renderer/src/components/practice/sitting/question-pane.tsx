import { RichText } from "~/components/rich-text.tsx";
import { questionPreview } from "~/lib/practice/question-preview.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentQuestion } from "~/lib/practice/sitting/sitting.ts";
import { isAnswerCorrect } from "~/lib/practice/stored-question.ts";
import { AnswerFeedback, ClassicFeedback } from "../answer-feedback.tsx";
import { OptionList } from "../option-list.tsx";
import { PassageText } from "../passage-text.tsx";
import { QuestionImages } from "../question-images.tsx";
import { useSeenWhenMarked } from "../use-seen-when-marked.ts";
import { ClassicHeading, QuestionHeading } from "./question-heading.tsx";
import { usePlayer } from "./use-player.ts";

interface QuestionPaneProps {
  player: Player;
  isNewer?: boolean;
  canFlag?: boolean;
}

/**
 * The current question, beside its passage if it has one. Each part subscribes to its own state, so that an answer
 * only renders the options again.
 */
export function QuestionPane({ player, isNewer, canFlag }: QuestionPaneProps) {
  const id = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.id);
  const passage = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.group);
  const Heading = isNewer ? QuestionHeading : ClassicHeading;
  return (
    <div className="question-pane">
      <div>
        <QuestionAnnouncement player={player} />
        {passage?.body && (
          <section key={passage.id} ref={startAtPassage} aria-label="Passage" className="passage">
            <PassageText passage={passage} />
          </section>
        )}
        {/* The key resets the scroll position for a new question. */}
        <section key={id} ref={continueAtQuestion} aria-label="Question" className="question-side">
          <div>
            <Heading player={player} canFlag={canFlag} />
            <Asked player={player} />
            <Answering player={player} isNewer={isNewer} />
          </div>
        </section>
      </div>
    </div>
  );
}

/*
 * With large text, a passage scrolls together with its question. A new passage is then shown from its beginning. Students
 * who have read it and go on see the next question.
 */
function startAtPassage(passage: HTMLElement | null) {
  if (passage?.parentElement) passage.parentElement.scrollTop = 0;
}

function continueAtQuestion(question: HTMLElement | null) {
  const pane = question?.parentElement;
  if (pane && pane.scrollTop > 0) {
    pane.scrollTop += question.getBoundingClientRect().top - pane.getBoundingClientRect().top;
  }
}

/**
 * Announces the new question to screen readers, as the focus stays on "Next". Underlined words are in quotation marks,
 * because screen readers don't mention lines below words.
 */
function QuestionAnnouncement({ player }: { player: Player }) {
  const text = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.text);
  return (
    <p role="status" className="sr-only">
      {text && questionPreview(text.replace(/<u\b[^>]*>(.*?)<\/u>/gis, "“$1”"))}
    </p>
  );
}

function Asked({ player }: { player: Player }) {
  const text = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.text);
  const image = usePlayer(player, ({ sitting }) => currentQuestion(sitting)?.image);
  return (
    <>
      <RichText as="div" mode="html" className="question">
        {text}
      </RichText>
      {image && (
        <div className="diagrams">
          <QuestionImages value={image} className="diagram" />
        </div>
      )}
    </>
  );
}

function Answering({ player, isNewer }: QuestionPaneProps) {
  const question = usePlayer(player, ({ sitting }) => currentQuestion(sitting));
  const feedback = useSeenWhenMarked<HTMLDivElement>(question?.locked);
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
