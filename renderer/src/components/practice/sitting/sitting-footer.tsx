import { ArrowLeft, ArrowRight, Flag, LayoutGrid } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Sheet } from "~/components/sheet.tsx";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentSubject, placeBeside } from "~/lib/practice/sitting/sitting.ts";
import { NavigatorPanel } from "./navigator-panel.tsx";
import { useCounts, usePlayer } from "./use-player.ts";

export function SittingFooter({ player }: { player: Player }) {
  const isFirst = usePlayer(player, ({ sitting }) => placeBeside(sitting, -1) === null);
  const isLast = usePlayer(player, ({ sitting }) => placeBeside(sitting, 1) === null);
  return (
    <footer className="flex h-18 flex-none short:h-14 items-center justify-between gap-3 border-t bg-card px-5">
      <Action
        kind="secondary"
        disabled={isFirst}
        className="min-w-31"
        onClick={() => player.moveQuestion(-1)}
      >
        <ArrowLeft size={19} />
        Previous
      </Action>
      <AllQuestions player={player} />
      <KeyHints />
      {isLast ? (
        <Action onClick={player.requestSubmit}>Review and submit</Action>
      ) : (
        <Action className="min-w-31" onClick={() => player.moveQuestion(1)}>
          Next
          <ArrowRight size={19} />
        </Action>
      )}
    </footer>
  );
}

/** The list of questions in a narrow window. */
function AllQuestions({ player }: { player: Player }) {
  const [isOpen, setOpen] = useState(false);
  const { answered, total, flagged } = useCounts(player);
  const number = usePlayer(player, ({ sitting }) => sitting.position.qIdx + 1);
  const count = usePlayer(player, ({ sitting }) => currentSubject(sitting)?.count);
  const place = `All questions: question ${number} of ${count}, ${answered} of ${total} answered`;
  return (
    <>
      <Action
        kind="quiet"
        aria-label={flagged > 0 ? `${place}, ${flagged} flagged` : place}
        className="md:hidden"
        onClick={() => setOpen(true)}
      >
        <LayoutGrid size={18} />
        {number}/{count}
        {flagged > 0 && <Flag size={16} />}
      </Action>
      <Sheet open={isOpen} onOpenChange={setOpen} title="All questions">
        <NavigatorPanel player={player} onMove={() => setOpen(false)} />
      </Sheet>
    </>
  );
}

const KeyHints = () => (
  <div aria-hidden className="key-hints">
    <span>
      <Kbd>A</Kbd>–<Kbd>E</Kbd> answer
    </span>
    <span>
      <Kbd>←</Kbd> <Kbd>→</Kbd> move
    </span>
    <span>
      <Kbd>F</Kbd> flag
    </span>
    <span>
      <Kbd>Ctrl+Enter</Kbd> submit
    </span>
  </div>
);
