import "./stage.css";
import clsx from "clsx";
import { ArrowLeft, ArrowRight, Pause, Play, Volume2, VolumeOff } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "~/components/action.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import type { ExplainerRun } from "~/lib/explainer/use-explainer-run.ts";
import { NO_VOICE } from "~/lib/speech/tell-no-voice.ts";
import { titleFace } from "~/lib/words/title-face.ts";

interface StageHeaderProps {
  /** The back button. */
  back: ReactNode;
  eyebrow: string;
  title: string;
  children?: ReactNode;
}

export const StageHeader = ({ back, eyebrow, title, children }: StageHeaderProps) => (
  <header className="stage-header">
    {back}
    <div className="min-w-0 flex-1">
      <p className="note">{eyebrow}</p>
      <h1 title={title} className={clsx("title truncate", titleFace(title))}>
        {title}
      </h1>
    </div>
    {children}
  </header>
);

interface StageProps {
  header: ReactNode;
  run: ExplainerRun;
  steps: number;
  board: ReactNode;
  /** The current beat must be completed before the student can continue. */
  isHeld?: boolean;
  className?: string;
  /** Buttons before and after the play button. */
  controls?: [ReactNode, ReactNode];
  /** The spoken text and the questions. */
  children: ReactNode;
}

/** The layout of both players: the board, the presenter's text beside it and the playback controls below. */
export function Stage(props: StageProps) {
  const { header, run, steps, board, isHeld, className, controls, children } = props;
  const { at, isLast, isPlaying, lacksVoice } = run;
  return (
    <main className={clsx("screen stage", className)}>
      <div>
        {header}
        <div
          role="progressbar"
          aria-label="Progress"
          aria-valuemin={0}
          aria-valuemax={steps}
          aria-valuenow={Math.min(at + 1, steps)}
          className="stage-progress"
        >
          {Array.from({ length: steps }, (_, step) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the steps never move
            <i key={step} className={clsx(step <= at && "done")} />
          ))}
        </div>
      </div>
      <div className="stage-body">
        {board}
        <div className="stage-words">
          {children}
          <p role="status" className="note mt-5">
            {lacksVoice && NO_VOICE}
          </p>
        </div>
      </div>
      <footer className="stage-controls">
        <Action kind="secondary" disabled={at === 0} onClick={run.back}>
          <ArrowLeft size={20} />
          Back
        </Action>
        <div>
          {controls?.[0]}
          <IconButton
            edge
            icon={isPlaying ? Pause : Play}
            label={isPlaying ? "Pause" : "Play"}
            className="play-button"
            onClick={run.togglePlaying}
          />
          {controls?.[1]}
        </div>
        <Action disabled={isHeld} data-acts-on={at} onClick={run.next}>
          {isLast ? "Finish" : "Next"}
          <ArrowRight size={20} />
        </Action>
      </footer>
    </main>
  );
}

export const NarrationButton = ({ isMuted, onToggle }: { isMuted: boolean; onToggle: () => void }) => (
  <IconButton
    edge
    icon={isMuted ? VolumeOff : Volume2}
    label={isMuted ? "Turn narration on" : "Turn narration off"}
    aria-pressed={!isMuted}
    onClick={onToggle}
  />
);
