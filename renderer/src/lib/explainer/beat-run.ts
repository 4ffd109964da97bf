import type { ExplainerBeat } from "#common/api/tutor.ts";
import type { VoiceReports } from "../speech/built-in-voice.ts";
import { speak, stopSpeech } from "../speech/speech.ts";
import { waitsForStudent, wordAtChar, wordsOf } from "./beats.ts";

/** Timing of a player. */
export interface Pace {
  /** Duration of a beat that isn't spoken. */
  silentMs: (beat: ExplainerBeat) => number;
  /** Minimum duration after the voice has failed. Without it, the student has to continue. */
  afterFailureMs?: number;
  /** Timeout for a voice that doesn't report its end. */
  longestMs?: (beat: ExplainerBeat) => number;
  /** Highlights the spoken word. */
  followsWords?: true;
  /** Speaks instead of the selected voice; null if there is no voice. */
  say?: ((text: string, reports: VoiceReports) => void) | null;
  /** Returns true for beats that wait for the student; by default `waitsForStudent`. */
  waits?: (beat: ExplainerBeat) => boolean;
}

interface BeatListener {
  /** Called with the index of the spoken word. */
  onWord: (place: number) => void;
  onTalking: (isTalking: boolean) => void;
  /** Called when the speech has ended, or has failed because there is no voice. */
  onVoice?: (hasSpoken: boolean) => void;
  onOver: () => void;
}

/** Estimated speaking time per letter, as few voices report their position. */
const LETTER_MS = 55;
const SHORTEST_WORD_MS = 220;
const SILENT_WORD_MS = 300;

/** Speaks and times one beat. Returns a function that stops it and ignores pending callbacks. */
export function runBeat(beat: ExplainerBeat, isMuted: boolean, pace: Pace, listener: BeatListener) {
  const { onWord, onTalking, onVoice, onOver } = listener;
  const say = beat.say.trim();
  const words = wordsOf(say);
  const waits = (pace.waits ?? waitsForStudent)(beat);
  const { say: speakIt = speakAsChosen } = pace;
  const timers: (ReturnType<typeof setTimeout> | undefined)[] = [];
  const begunAt = Date.now();
  let isEnded = false;
  /** The last reported word. */
  let heard = 0;

  const goOnIn = (delayMs: number) => {
    if (!waits) timers.push(setTimeout(onOver, delayMs));
  };
  const followWords = (wordMs: number, onLast = () => {}) => {
    if (!pace.followsWords) return;
    let place = 0;
    onWord(words.length > 0 ? 0 : -1);
    const timer = setInterval(() => {
      place += 1;
      if (place < words.length) return place > heard && onWord(place);
      clearInterval(timer);
      onLast();
    }, wordMs);
    timers.push(timer);
  };

  if (isMuted || say === "" || !speakIt) {
    // Without a voice, the presenter's mouth still moves.
    onTalking(!isMuted && say !== "");
    followWords(SILENT_WORD_MS, () => onTalking(false));
    goOnIn(pace.silentMs(beat));
  } else {
    onTalking(true);
    followWords(Math.max(SHORTEST_WORD_MS, Math.round((LETTER_MS * say.length) / words.length)));
    if (pace.longestMs) goOnIn(pace.longestMs(beat));
    speakIt(say, {
      onWord(at) {
        if (isEnded || !pace.followsWords) return;
        heard = wordAtChar(say, at);
        onWord(heard);
      },
      onEnd() {
        if (isEnded) return;
        onTalking(false);
        onVoice?.(true);
        timers.forEach(clearTimeout);
        if (pace.followsWords) onWord(words.length - 1);
        if (!waits) onOver();
      },
      onError() {
        if (isEnded) return;
        onTalking(false);
        onVoice?.(false);
        if (pace.afterFailureMs === undefined) return;
        // Computers without a voice fail at once, so the student needs the whole reading time.
        const toRead = pace.silentMs(beat) - (Date.now() - begunAt);
        goOnIn(Math.max(pace.afterFailureMs, toRead));
      },
    });
  }
  return () => {
    isEnded = true;
    timers.forEach(clearTimeout);
    stopSpeech();
  };
}

const speakAsChosen = (text: string, reports: VoiceReports) =>
  speak(text, { feature: "explainer", ...reports });
