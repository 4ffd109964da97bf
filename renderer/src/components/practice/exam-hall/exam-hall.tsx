import "../sitting/player.css";
import "./exam-hall.css";
import { useRef } from "react";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { QuestionPane } from "../sitting/question-pane.tsx";
import { UnsavedNotice } from "../sitting/unsaved-notice.tsx";
import { useCalculator } from "../sitting/use-calculator.tsx";
import { usePlayer, usePlayerTimers } from "../sitting/use-player.ts";
import { CbtCandidatePanel } from "./cbt-candidate-panel.tsx";
import { CbtHeader } from "./cbt-header.tsx";
import { CbtInstructionsScreen } from "./cbt-instructions-screen.tsx";
import { CbtQuestionNavigator } from "./cbt-question-navigator.tsx";
import { CbtSubmitDialog } from "./cbt-submit-dialog.tsx";
import { useHallKeys } from "./use-hall-keys.ts";

/** A test that looks like the real computer-based examination. */
export function ExamHall({ player }: { player: Player }) {
  usePlayerTimers(player);
  const isUnstarted = usePlayer(player, ({ phase }) => phase === "instructions");
  return isUnstarted ? <CbtInstructionsScreen player={player} /> : <Seat player={player} />;
}

function Seat({ player }: { player: Player }) {
  const desk = useRef<HTMLDivElement>(null);
  useHallKeys(player, desk);
  const calculator = useCalculator();
  return (
    <main className="exam-hall">
      <CbtHeader player={player} calculator={calculator.button} />
      <TimeAnnouncement player={player} />
      <UnsavedNotice player={player}>
        Your answers cannot be saved here right now (storage is full). Finish and submit in one sitting.
      </UnsavedNotice>
      <div ref={desk} className="flex min-h-0 flex-1">
        <CbtCandidatePanel player={player} />
        <QuestionPane player={player} />
      </div>
      <CbtQuestionNavigator player={player} />
      {calculator.panel}
      <CbtSubmitDialog player={player} />
    </main>
  );
}

const CALLS = [
  { seconds: 600, words: "Ten minutes left." },
  { seconds: 300, words: "Five minutes left." },
];

/** Each announcement lasts a few seconds, so that a skipped tick of the clock can't miss it. */
function TimeAnnouncement({ player }: { player: Player }) {
  const words = usePlayer(
    player,
    ({ sitting: { remainingSeconds: left } }) =>
      CALLS.find(({ seconds }) => left <= seconds && left > seconds - 5)?.words,
  );
  return (
    <p role="alert" className="sr-only">
      {words}
    </p>
  );
}
