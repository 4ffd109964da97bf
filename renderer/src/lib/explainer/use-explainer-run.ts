import { useEffect, useEffectEvent, useState } from "react";
import type { ExplainerBeat } from "#common/api/tutor.ts";
import { clearAudioCache } from "../speech/audio-cache.ts";
import { type Pace, runBeat } from "./beat-run.ts";

export type ExplainerRun = ReturnType<typeof useExplainerRun>;

/** Plays an explainer beat by beat. */
export function useExplainerRun(beats: ExplainerBeat[], isMuted: boolean, pace: Pace) {
  const [at, setAt] = useState(0);
  const [isPlaying, setPlaying] = useState(true);
  const [isFinished, setFinished] = useState(false);
  const [word, setWord] = useState(-1);
  const [isTalking, setTalking] = useState(false);
  const [hasVoice, setVoice] = useState(true);
  /** Changing this number repeats the beat. */
  const [round, setRound] = useState(0);
  const beat = beats[at];
  const isLast = at >= beats.length - 1;

  const next = () => (isLast ? setFinished(true) : setAt(at + 1));
  const onOver = useEffectEvent(next);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `round` restarts the beat
  useEffect(() => {
    setWord(-1);
    setTalking(false);
    if (!beat || isFinished || !isPlaying) return;
    return runBeat(beat, isMuted, pace, {
      onWord: setWord,
      onTalking: setTalking,
      onVoice: setVoice,
      onOver: () => onOver(),
    });
  }, [beat, isPlaying, isMuted, isFinished, pace, round]);

  useEffect(() => clearAudioCache, []);

  return {
    beat,
    at,
    isLast,
    isPlaying,
    isFinished,
    word,
    isTalking,
    /** True if the narration is on but can't be heard. */
    lacksVoice: !hasVoice && !isMuted,
    next,
    back: () => setAt(Math.max(0, at - 1)),
    togglePlaying: () => setPlaying(!isPlaying),
    replay() {
      setPlaying(true);
      setRound(round + 1);
    },
    watchAgain() {
      setAt(0);
      setPlaying(true);
      setFinished(false);
    },
  };
}
