import type { ExplainerBeat } from "#common/api/tutor.ts";
import type { VoiceReports } from "../speech/built-in-voice.ts";
import { speak, stopSpeech } from "../speech/speech.ts";
import { waitsForStudent, wordAtChar, wordsOf } from "./beats.ts";

/** How fast a player goes on by itself. */
export interface Pace {
  /** How long a beat stays that nobody speaks. */
  silentMs: (beat: ExplainerBeat) => number;
  /** How long it stays at least after a voice has failed; without it the student goes on. */
  afterFailureMs?: number;
  /** When to go on although the voice has not reported its end. */
  longestMs?: (beat: ExplainerBeat) => number;
  /** The word that is being said is marked. */
  followsWords?: true;
  /** Says it in place of the voice that the student chose; null where there is none. */
  say?: ((text: string, reports: VoiceReports) => void) | null;
  /** Which beats stay until the student goes on, if not those of `waitsForStudent`. */
  waits?: (beat: ExplainerBeat) => boolean;
}

interface BeatListener {
  /** Which word is being said, or none. */
  onWord: (place: number) => void;
  onTalking: (isTalking: boolean) => void;
  onOver: () => void;
}

/** A word is said about as fast as its letters are. Few voices tell where they are. */
const LETTER_MS = 55;
const SHORTEST_WORD_MS = 220;
const SILENT_WORD_MS = 300;

/** Says and times one beat. Answers its end: whatever was still on its way then does nothing any more. */
export function runBeat(beat: ExplainerBeat, isMuted: boolean, pace: Pace, listener: BeatListener) {
  const { onWord, onTalking, onOver } = listener;
  const say = beat.say.trim();
  const words = wordsOf(say);
  const waits = (pace.waits ?? waitsForStudent)(beat);
  const { say: speakIt = speakAsChosen } = pace;
  const timers: (ReturnType<typeof setTimeout> | undefined)[] = [];
  const begunAt = Date.now();
  let isEnded = false;
  /** The word that was last heard of. */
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
    // Where nothing can speak, the presenter is seen to.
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
        timers.forEach(clearTimeout);
        if (pace.followsWords) onWord(words.length - 1);
        if (!waits) onOver();
      },
      onError() {
        if (isEnded) return;
        onTalking(false);
        if (pace.afterFailureMs === undefined) return;
        // Some computers have no voice and say so at once: then there is all of it to read.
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
