import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { FormError } from "~/components/field.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { useCounts, usePlayer } from "../sitting/use-player.ts";

export function CbtSubmitDialog({ player }: { player: Player }) {
  const isOpen = usePlayer(player, ({ phase }) => phase === "confirming");
  const error = usePlayer(player, ({ submissionError }) => submissionError);
  const { answered, total } = useCounts(player);
  return (
    <Dialog
      open={isOpen}
      onOpenChange={player.keepGoing}
      title="Submit your examination?"
      description={[
        `You have attempted ${answered} of ${total} questions.`,
        answered < total && `${total - answered} not attempted will score zero.`,
        "Once submitted, you cannot go back. The clock keeps running.",
      ]
        .filter(Boolean)
        .join(" ")}
      footer={<Answers player={player} />}
    >
      {error && <FormError>{error}</FormError>}
    </Dialog>
  );
}

/** A separate component, so that its shortcuts belong to the dialog. */
function Answers({ player }: { player: Player }) {
  usePageKeys({ r: player.keepGoing, y: player.submitTest });
  return (
    <>
      <Action kind="secondary" autoFocus onClick={player.keepGoing}>
        Return to exam <Kbd>R</Kbd>
      </Action>
      <Action onClick={player.submitTest}>
        Yes, submit <Kbd>Y</Kbd>
      </Action>
    </>
  );
}
