export interface VoiceReports {
  onEnd: () => void;
  onError: () => void;
  /** Called when a word starts, with its position in the text. Not all voices support it. */
  onWord?: (at: number) => void;
}

/** The most natural system voices, best first. */
const PREFERRED = ["google uk english female", "google us english", "zira", "natural"];

/** Speaks with the computer's own voice, which works offline. */
export function sayWithBuiltInVoice(text: string, rate: number, reports: VoiceReports, choose = bestOf) {
  const { onEnd, onError, onWord } = reports;
  const synthesiser = window.speechSynthesis as SpeechSynthesis | undefined;
  if (!synthesiser) return onError();
  try {
    const utterance = new SpeechSynthesisUtterance(text);
    utterance.voice = choose(voicesOf(synthesiser));
    utterance.lang = "en-US";
    utterance.rate = rate;
    utterance.pitch = 1.05;
    utterance.onend = onEnd;
    utterance.onerror = onError;
    utterance.onboundary = ({ name, charIndex }) => name === "word" && onWord?.(charIndex);
    synthesiser.cancel();
    synthesiser.speak(utterance);
  } catch {
    onError();
  }
}

export function silenceBuiltInVoice() {
  try {
    (window.speechSynthesis as SpeechSynthesis | undefined)?.cancel();
  } catch {
    // Cancelling fails only if nothing was being spoken.
  }
}

function bestOf(voices: SpeechSynthesisVoice[]) {
  const named = PREFERRED.map((name) => voices.find((voice) => voice.name.toLowerCase().includes(name)));
  return named.find(Boolean) ?? voices.find(({ lang }) => lang.startsWith("en")) ?? voices[0] ?? null;
}

function voicesOf(synthesiser: SpeechSynthesis) {
  try {
    return synthesiser.getVoices();
  } catch {
    return [];
  }
}
