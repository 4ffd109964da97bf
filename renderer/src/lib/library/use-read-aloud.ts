import { useEffect, useState } from "react";
import { speak, stopSpeech } from "../speech/speech.ts";
import { tellNoVoice } from "../speech/tell-no-voice.ts";
import { speechChunks } from "./speech-chunks.ts";

/** Reads a note aloud. Stops at its end, on a press, or when the student leaves the page. */
export function useReadAloud(title: string, content: string) {
  const [isReading, setReading] = useState(false);
  useEffect(() => stopSpeech, []);

  const fail = () => {
    setReading(false);
    tellNoVoice();
  };
  const read = ([chunk, ...rest]: string[]) => {
    setReading(chunk !== undefined);
    if (chunk === undefined) return;
    speak(chunk, { feature: "notes", onEnd: () => read(rest), onError: fail });
  };
  return {
    isReading,
    toggle() {
      if (!isReading) return read(speechChunks(title, content));
      stopSpeech();
      setReading(false);
    },
  };
}
