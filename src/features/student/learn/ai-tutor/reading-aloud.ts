import { tellNoVoice } from "~/lib/speech/tell-no-voice.ts";
import { speakableText } from "~/lib/tutor/speakable-text.ts";
import { el, fill, icon } from "../../../../core/element.ts";

const voice = window.speechSynthesis as SpeechSynthesis | undefined;

/** Resets the button of the reply that is being read. */
let resetButton: (() => void) | undefined;

export function stopReading() {
  voice?.cancel();
  resetButton?.();
  resetButton = undefined;
}

// Speech would continue after the page has been left.
window.addEventListener("pagehide", stopReading);

/** A button that reads a reply aloud with the system's voice, also offline. Null if the system has no voice. */
export function speakerButton(content: string) {
  if (!voice) return null;
  let stop: typeof resetButton;
  const button = el("button", { className: "icon-button", onclick: toggle });
  draw(false);

  function draw(isRead: boolean) {
    button.title = isRead ? "Stop reading" : "Read aloud";
    fill(button, icon(isRead ? "volume-x" : "volume-2"));
  }
  function toggle() {
    const wasRead = stop !== undefined && stop === resetButton;
    stopReading();
    if (wasRead) return;
    // A cancelled utterance may report its end late, after the next one has started.
    const end = () => {
      if (resetButton !== end) return;
      resetButton = undefined;
      draw(false);
    };
    const fail = () => {
      if (resetButton === end) tellNoVoice();
      end();
    };
    stop = resetButton = end;
    draw(true);
    const words = new SpeechSynthesisUtterance(speakableText(content));
    voice?.speak(Object.assign(words, { lang: "en-GB", rate: 0.95, onend: end, onerror: fail }));
  }
  return button;
}
