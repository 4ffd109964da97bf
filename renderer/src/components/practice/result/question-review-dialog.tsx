import { ArrowLeft, ArrowRight } from "lucide-react";
import { useEffect, useState } from "react";
import { ReadingDialog } from "~/components/dialog.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import type { ResultQuestion } from "~/lib/practice/results.ts";
import { getAnswerStatus } from "~/lib/practice/stored-question.ts";
import { ReviewedQuestion } from "../reviewed-question.tsx";

interface QuestionReviewDialogProps {
  /** What the arrows move through. */
  questions: ResultQuestion[];
  /** Closed when it names none of them. */
  position: number | null;
  onMove: (position: number) => void;
  onClose: () => void;
}

export function QuestionReviewDialog(props: QuestionReviewDialogProps) {
  const { questions, position, onMove, onClose } = props;
  const current = position === null ? undefined : questions[position];
  const [last, setLast] = useState(current);
  // The question stays for as long as the dialog takes to go.
  if (current && current !== last) setLast(current);

  useArrowKeys((step) => {
    const next = (position ?? 0) + step;
    if (current && questions[next]) onMove(next);
  });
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
      actions={
        <>
          <IconButton
            edge
            icon={ArrowLeft}
            label="Previous question"
            disabled={place <= 0}
            onClick={() => onMove(place - 1)}
          />
          <IconButton
            edge
            icon={ArrowRight}
            label="Next question"
            disabled={place === questions.length - 1}
            onClick={() => onMove(place + 1)}
          />
        </>
      }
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

/** Left and right, unless they are meant for a dialog above this one, such as an enlarged diagram. */
function useArrowKeys(move: (step: 1 | -1) => void) {
  useEffect(() => {
    const onKey = ({ key }: KeyboardEvent) => {
      const topmost = [...document.querySelectorAll("[role=dialog]")].at(-1);
      if (!topmost?.matches(".reading-dialog")) return;
      if (key === "ArrowRight") move(1);
      if (key === "ArrowLeft") move(-1);
    };
    window.addEventListener("keydown", onKey);
    return () => window.removeEventListener("keydown", onKey);
  });
}
