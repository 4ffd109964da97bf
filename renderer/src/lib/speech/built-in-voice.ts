interface Reports {
  onEnd: () => void;
  onError: () => void;
}

/** The most natural voices that computers come with, best first. */
const PREFERRED = ["google uk english female", "google us english", "zira", "natural"];

/** Speaks with the computer's own voice, which needs no connection. */
export function sayWithBuiltInVoice(text: string, rate: number, { onEnd, onError }: Reports) {
  const synthesiser = window.speechSynthesis as SpeechSynthesis | undefined;
  if (!synthesiser) return onError();
  try {
    const utterance = new SpeechSynthesisUtterance(text);
    utterance.voice = bestOf(voicesOf(synthesiser));
    utterance.lang = "en-US";
    utterance.rate = rate;
    utterance.pitch = 1.05;
    utterance.onend = onEnd;
    utterance.onerror = onError;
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
    // A synthesiser that cannot be stopped was not speaking.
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
