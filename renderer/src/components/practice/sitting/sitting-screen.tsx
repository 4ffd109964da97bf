import "./player.css";
import clsx from "clsx";
import { useSurfaceFlag } from "~/lib/flags.ts";
import { examColoursOf } from "~/lib/practice/sitting/exam-colours.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { ClassicHeader } from "./classic-header.tsx";
import { NavigatorPanel } from "./navigator-panel.tsx";
import { QuestionPane } from "./question-pane.tsx";
import { SessionHeader } from "./session-header.tsx";
import { SittingFooter } from "./sitting-footer.tsx";
import { SubjectTabs } from "./subject-tabs.tsx";
import { SubmitDialog } from "./submit-dialog.tsx";
import { UnsavedNotice } from "./unsaved-notice.tsx";
import { useCalculator } from "./use-calculator.tsx";
import { usePlayer, usePlayerTimers } from "./use-player.ts";
import { usePlayerKeys } from "./use-player-keys.ts";

/** A normal test. The server's flag selects one of two designs. */
export function SittingScreen({ player }: { player: Player }) {
  usePlayerTimers(player);
  usePlayerKeys(player);
  const isNewer = useSurfaceFlag("session_v2_enabled");
  const session = usePlayer(player, ({ sitting }) => sitting.session);
  const calculator = useCalculator();
  const inks = isNewer ? examColoursOf(session) : undefined;
  const Header = isNewer ? SessionHeader : ClassicHeader;

  return (
    <main
      className={clsx("player", inks && "inked")}
      style={inks && { "--bar": inks.bar, "--ink": inks.accent, "--ink-text": "white" }}
    >
      <Header player={player} calculator={calculator.button} />
      <TimeAnnouncement player={player} />
      <div className="flex min-h-0 flex-col">
        <UnsavedNotice player={player}>
          Your answers cannot be saved here right now (storage is full). Finish and submit this test in one
          sitting.
        </UnsavedNotice>
        <SubjectTabs player={player} />
        <QuestionPane player={player} isNewer={isNewer} canFlag />
        <SittingFooter player={player} />
      </div>
      <aside aria-label="Question navigator" className="navigator">
        <NavigatorPanel player={player} />
      </aside>
      {calculator.panel}
      <SubmitDialog player={player} />
    </main>
  );
}

/** Each announcement lasts a few seconds, so that a skipped tick of the clock can't miss it. */
function TimeAnnouncement({ player }: { player: Player }) {
  const isDue = usePlayer(
    player,
    ({ sitting }) =>
      !sitting.session.untimed && sitting.remainingSeconds > 295 && sitting.remainingSeconds <= 300,
  );
  return (
    <p role="status" className="sr-only">
      {isDue && "Five minutes left."}
    </p>
  );
}
