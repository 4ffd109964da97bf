import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { FormError } from "~/components/field.tsx";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { counted } from "~/lib/words/counted.ts";
import { useCounts, usePlayer } from "./use-player.ts";

export function SubmitDialog({ player }: { player: Player }) {
  const isOpen = usePlayer(player, ({ phase }) => phase === "confirming");
  const isUntimed = usePlayer(player, ({ sitting }) => sitting.session.untimed);
  const error = usePlayer(player, ({ submissionError }) => submissionError);
  const { answered, total, flagged } = useCounts(player);
  const unanswered = total - answered;
  const goBackAnd = (move: () => void) => () => {
    player.keepGoing();
    move();
  };
  return (
    <Dialog
      open={isOpen}
      onOpenChange={player.keepGoing}
      title="Submit this test?"
      description={[
        answersInWords(unanswered, total),
        flagged > 0 && (flagged === 1 ? "1 question is flagged." : `${flagged} questions are flagged.`),
        !isUntimed && "The clock keeps running until you submit.",
      ]
        .filter(Boolean)
        .join(" ")}
      footer={
        <>
          {unanswered > 0 && (
            <Action kind="secondary" onClick={goBackAnd(player.goToFirstUnanswered)}>
              Go to first unanswered
            </Action>
          )}
          {flagged > 0 && (
            <Action kind="secondary" onClick={goBackAnd(player.goToNextFlagged)}>
              Review flagged
            </Action>
          )}
          <Action kind="quiet" onClick={player.keepGoing}>
            Keep going
          </Action>
          <Action autoFocus onClick={player.submitTest}>
            Submit test
          </Action>
        </>
      }
    >
      {error && <FormError>{error}</FormError>}
    </Dialog>
  );
}

function answersInWords(unanswered: number, total: number) {
  if (unanswered > 0) {
    return `${unanswered} of ${counted(total, "question")} ${total === 1 ? "is" : "are"} unanswered. Blank answers score zero.`;
  }
  return total === 1 ? "You have answered the only question." : `You have answered all ${total} questions.`;
}
