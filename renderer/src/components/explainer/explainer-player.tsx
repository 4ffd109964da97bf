import clsx from "clsx";
import { RotateCcw, X } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { type Explainer, waitsForStudent, wordsOf } from "~/lib/explainer/beats.ts";
import { EXPLAINER_PACE } from "~/lib/explainer/paces.ts";
import { useExplainerRun } from "~/lib/explainer/use-explainer-run.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { Board } from "./board.tsx";
import { Presenter } from "./presenter.tsx";
import { NarrationButton, Stage, StageHeader } from "./stage.tsx";

interface ExplainerPlayerProps {
  explainer: Explainer;
  /** A line above the title. */
  notice: string | false;
}

/** Plays an explainer in the whole window. */
export function ExplainerPlayer({ explainer, notice }: ExplainerPlayerProps) {
  const { subject, title, beats } = explainer;
  const [isMuted, setMuted] = useState(false);
  const run = useExplainerRun(beats, isMuted, EXPLAINER_PACE);
  const { beat, isPlaying } = run;
  const close = <IconButton edge icon={X} label="Close" href={pathTo("learn")} />;

  if (run.isFinished) {
    return (
      <main className="screen stage whole-window">
        <header>{close}</header>
        <div className="stage-wait">
          <Presenter pose="celebrate" />
          <h1 className="title mt-3">Nice work!</h1>
          <p>You finished “{title}”.</p>
          <Action href={pathTo("learn")} className="mt-5">
            Continue
          </Action>
          <button type="button" className="link mt-2" onClick={run.watchAgain}>
            ↺ Watch again
          </button>
        </div>
      </main>
    );
  }
  return (
    <Stage
      className="whole-window"
      run={run}
      steps={beats.length}
      header={
        <StageHeader back={close} eyebrow={notice || subject} title={title}>
          <NarrationButton isMuted={isMuted} onToggle={() => setMuted(!isMuted)} />
        </StageHeader>
      }
      board={
        <Board subject={subject} title={title} beats={beats} at={run.at}>
          <button
            type="button"
            aria-label={isPlaying ? "Next step" : "Play"}
            data-acts-on={run.at}
            className="board-press"
            onClick={isPlaying ? run.next : run.togglePlaying}
          />
        </Board>
      }
      controls={[
        <IconButton key="replay" icon={RotateCcw} label="Replay" onClick={run.replay} />,
        <span key="hint" className="note whitespace-nowrap max-sm:hidden">
          {beat && (waitsForStudent(beat) ? "Click to continue" : "Click to skip")}
        </span>,
      ]}
    >
      <Presenter pose={beat?.expression} isTalking={run.isTalking} />
      <Caption words={wordsOf(beat?.say ?? "")} current={run.word} />
    </Stage>
  );
}

/** The spoken sentence, with the current word highlighted. */
const Caption = ({ words, current }: { words: string[]; current: number }) => (
  <p className="caption mt-4">
    {words.length === 0 && "…"}
    <Each of={words}>
      {(word, place) =>
        place === current ? <b>{word} </b> : <span className={clsx(place > current && "later")}>{word} </span>
      }
    </Each>
  </p>
);
