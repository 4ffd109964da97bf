import { useEffect, useState } from "react";
import { speak, stopSpeech } from "../speech/speech.ts";
import { tellNoVoice } from "../speech/tell-no-voice.ts";
import type { TutorMessage } from "./conversations.ts";
import { speakableText } from "./speakable-text.ts";

/** Reads one reply at a time aloud. Stops at its end, on a press, or when the student leaves the page. */
export function useReplyVoice() {
  const [readId, setReadId] = useState<string | null>(null);
  useEffect(() => stopSpeech, []);

  const stop = () => {
    stopSpeech();
    setReadId(null);
  };
  return {
    readId,
    stop,
    toggle({ id, content }: TutorMessage) {
      if (id === readId) return stop();
      setReadId(id);
      const end = () => setReadId((now) => (now === id ? null : now));
      const fail = () => {
        end();
        tellNoVoice();
      };
      speak(speakableText(content), { feature: "ai_tutor", onEnd: end, onError: fail });
    },
  };
}
