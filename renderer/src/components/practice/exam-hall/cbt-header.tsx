import clsx from "clsx";
import { Calculator } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { clockFace } from "~/lib/words/clock-text.ts";
import type { SittingHeaderProps } from "../sitting/session-header.tsx";
import { SubjectBar } from "../sitting/subject-tabs.tsx";
import { usePlayer } from "../sitting/use-player.ts";

export const CbtHeader = ({ player, calculator }: SittingHeaderProps) => (
  <header>
    <h1 className="lead brand">Vazuzevu CBT</h1>
    <SubjectBar player={player} />
    <Action kind="quiet" compact {...calculator}>
      <Calculator size={18} /> <span className="max-sm:sr-only">Calculator</span>
    </Action>
    <Clock player={player} />
    <Action kind="secondary" compact onClick={player.requestSubmit}>
      Submit <Kbd className="key-cap max-sm:hidden">S</Kbd>
    </Action>
  </header>
);

function Clock({ player }: { player: Player }) {
  const secondsLeft = usePlayer(player, ({ sitting }) => sitting.remainingSeconds);
  const [minutes, seconds] = [Math.floor(secondsLeft / 60), secondsLeft % 60];
  return (
    <span
      role="timer"
      aria-label={`Time left ${minutes} minutes ${seconds} seconds`}
      className={clsx("session-clock", secondsLeft <= 300 && "warning")}
    >
      {clockFace(secondsLeft)}
    </span>
  );
}
