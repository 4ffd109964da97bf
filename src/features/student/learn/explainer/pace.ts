import type { Pace } from "~/lib/explainer/beat-run.ts";
import { EXPLAINER_PACE } from "~/lib/explainer/paces.ts";
import { sayWithBuiltInVoice, type VoiceReports } from "~/lib/speech/built-in-voice.ts";

const RATE = 0.98;

/** The renderer's pace, but with the system's voice, and only beats marked "auto" advance by themselves. */
export const PACE: Pace = {
  ...EXPLAINER_PACE,
  waits: ({ advance }) => advance !== "auto",
  say:
    "speechSynthesis" in window
      ? (text: string, reports: VoiceReports) => sayWithBuiltInVoice(text, RATE, reports, chooseVoice)
      : null,
};

const chooseVoice = (voices: SpeechSynthesisVoice[]) =>
  voices.find(({ lang }) => /en[-_]us/i.test(lang)) ??
  voices.find(({ lang }) => /^en/i.test(lang)) ??
  voices[0] ??
  null;
