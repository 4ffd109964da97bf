import { ArrowLeft, ArrowRight } from "lucide-react";
import { useState } from "react";
import { ReadingDialog } from "~/components/dialog.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { ResultQuestion } from "~/lib/practice/results.ts";
import { getAnswerStatus } from "~/lib/practice/stored-question.ts";
import { ReviewedQuestion } from "../reviewed-question.tsx";

interface QuestionReviewDialogProps {
  /** The questions for the arrow buttons. */
  questions: ResultQuestion[];
  /** Index of the shown question; null closes the dialog. */
  position: number | null;
  onMove: (position: number) => void;
  onClose: () => void;
}

export function QuestionReviewDialog(props: QuestionReviewDialogProps) {
  const { questions, position, onMove, onClose } = props;
  const current = position === null ? undefined : questions[position];
  const [last, setLast] = useState(current);
  // Keeps showing the last question while the dialog closes.
  if (current && current !== last) setLast(current);

  if (!last) return null;
  const { subName, q } = last;
  const place = questions.indexOf(last);
  return (
    <ReadingDialog
      open={current !== undefined}
      onOpenChange={onClose}
      id={q.id}
      title={`${subName} · Question ${place + 1} of ${questions.length}`}
      description={`${HOW_ANSWERED[getAnswerStatus(q)]}${q.flagged ? " You flagged it during the test." : ""}`}
      actions={<Moves place={place} count={questions.length} onMove={onMove} />}
    >
      <ReviewedQuestion question={q} />
    </ReadingDialog>
  );
}

const HOW_ANSWERED = {
  correct: "You got this right.",
  wrong: "You got this wrong.",
  unanswered: "You left this blank.",
};

interface MovesProps {
  place: number;
  count: number;
  onMove: (place: number) => void;
}

/** Inside the dialog, so that the arrow keys are off while an enlarged diagram is open. */
function Moves({ place, count, onMove }: MovesProps) {
  const previous = () => onMove(place - 1);
  const next = () => onMove(place + 1);
  const hasPrevious = place > 0;
  const hasNext = place < count - 1;
  usePageKeys({ ArrowLeft: hasPrevious && previous, ArrowRight: hasNext && next }, { repeats: true });
  return (
    <>
      <IconButton
        edge
        icon={ArrowLeft}
        label="Previous question"
        disabled={!hasPrevious}
        onClick={previous}
      />
      <IconButton edge icon={ArrowRight} label="Next question" disabled={!hasNext} onClick={next} />
    </>
  );
}
