import { speech } from "#common/api/speech.ts";
import { call } from "../api/call.ts";
import { isSignedIn } from "../session/session.ts";
import { audioOf, keepAudio } from "./audio-cache.ts";
import { sayWithBuiltInVoice, silenceBuiltInVoice } from "./built-in-voice.ts";
import { getVoicePrefs } from "./voice-prefs.ts";

interface SpeechOptions {
  /** The calling feature, for the server's statistics. */
  feature?: "ai_tutor" | "explainer" | "notes" | "voice_preview" | "unknown";
  /** Speed; 1 is normal. */
  rate?: number;
  /** Called once at the end, but not if the speech was stopped. */
  onEnd?: () => void;
  /** Called once if no voice could speak the text. */
  onError?: () => void;
}

/** Incremented by each speech and each stop, so that callbacks of older speeches are ignored. */
let latest = 0;
let playing: HTMLAudioElement | null = null;

/** Reads a text aloud, stopping any other speech. Uses the server's voice or, if that fails, the computer's. */
export function speak(text: string, options: SpeechOptions = {}) {
  const words = text.trim();
  if (words === "") return options.onEnd?.();
  stopSpeech();
  const own = latest;
  void say(words, options, () => own === latest);
}

export function stopSpeech() {
  latest += 1;
  if (playing) {
    playing.pause();
    playing.currentTime = 0;
    playing = null;
  }
  silenceBuiltInVoice();
}

/** The available voices; empty without a connection. */
export async function fetchServerVoices() {
  try {
    return await call(speech.voices);
  } catch {
    return { voices: [], defaultVoice: null };
  }
}

async function say(words: string, options: SpeechOptions, isWanted: () => boolean) {
  const { feature = "unknown", rate } = options;
  const onEnd = () => isWanted() && options.onEnd?.();
  const onError = () => isWanted() && options.onError?.();
  const { useServerVoice, voice } = getVoicePrefs();

  const sound = useServerVoice ? await soundOf(words, voice, feature) : null;
  if (!isWanted()) return;
  if (sound && (await hasBegun(sound, rate ?? 1, onEnd))) return;
  if (isWanted()) sayWithBuiltInVoice(words, rate ?? 0.98, { onEnd, onError });
}

async function soundOf(text: string, voice: string | null, feature: string) {
  if (!isSignedIn()) return null;
  const key = `${voice ?? "default"}::${text}`;
  try {
    return (
      audioOf(key) ??
      keepAudio(key, await call(speech.say, { body: { text, feature, ...(voice && { voice }) } }))
    );
  } catch {
    return null;
  }
}

async function hasBegun(sound: string, rate: number, onEnd: () => void) {
  const player = new Audio(sound);
  player.playbackRate = rate;
  player.addEventListener("ended", onEnd);
  playing = player;
  try {
    await player.play();
    return true;
  } catch {
    return false;
  }
}
