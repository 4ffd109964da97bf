import type { ExplainerBeat } from "#common/api/tutor.ts";
import { speak, stopSpeech } from "../speech/speech.ts";
import { waitsForStudent, wordsOf } from "./beats.ts";

/** How fast a player goes on by itself. */
export interface Pace {
  /** How long a beat stays that nobody speaks. */
  silentMs: (beat: ExplainerBeat) => number;
  /** How long it stays after a voice has failed; without it the student goes on. */
  afterFailureMs?: number;
  /** When to go on although the voice has not reported its end. */
  longestMs?: (beat: ExplainerBeat) => number;
  /** The word that is being said is marked. */
  followsWords?: true;
}

interface BeatListener {
  /** Which word is being said, or none. */
  onWord: (place: number) => void;
  onTalking: (isTalking: boolean) => void;
  onOver: () => void;
}

/** A word is said about as fast as its letters are. The voices don't tell where they are. */
const LETTER_MS = 55;
const SHORTEST_WORD_MS = 220;
const SILENT_WORD_MS = 300;

/** Says and times one beat. Answers its end: whatever was still on its way then does nothing any more. */
export function runBeat(beat: ExplainerBeat, isMuted: boolean, pace: Pace, listener: BeatListener) {
  const { onWord, onTalking, onOver } = listener;
  const say = beat.say.trim();
  const words = wordsOf(say);
  const timers: (ReturnType<typeof setTimeout> | undefined)[] = [];
  let isEnded = false;

  const goOnIn = (delayMs: number) => {
    if (!waitsForStudent(beat)) timers.push(setTimeout(onOver, delayMs));
  };
  const followWords = (wordMs: number) => {
    if (!pace.followsWords) return;
    let place = 0;
    onWord(words.length > 0 ? 0 : -1);
    const timer = setInterval(() => {
      place += 1;
      if (place < words.length) onWord(place);
      else clearInterval(timer);
    }, wordMs);
    timers.push(timer);
  };

  if (isMuted || say === "") {
    onTalking(false);
    followWords(SILENT_WORD_MS);
    goOnIn(pace.silentMs(beat));
  } else {
    onTalking(true);
    followWords(Math.max(SHORTEST_WORD_MS, Math.round((LETTER_MS * say.length) / words.length)));
    if (pace.longestMs) goOnIn(pace.longestMs(beat));
    speak(say, {
      feature: "explainer",
      onEnd() {
        if (isEnded) return;
        onTalking(false);
        timers.forEach(clearTimeout);
        if (pace.followsWords) onWord(words.length - 1);
        if (!waitsForStudent(beat)) onOver();
      },
      onError() {
        if (isEnded) return;
        onTalking(false);
        if (pace.afterFailureMs !== undefined) goOnIn(pace.afterFailureMs);
      },
    });
  }
  return () => {
    isEnded = true;
    timers.forEach(clearTimeout);
    stopSpeech();
  };
}
