import { speakableText } from "~/lib/tutor/speakable-text.ts";
import { el, fill, icon } from "../../../../core/element.ts";

const voice = window.speechSynthesis as SpeechSynthesis | undefined;

/** Shows the reply that is being read as silent again. */
let fallSilent: (() => void) | undefined;

export function stopReading() {
  voice?.cancel();
  fallSilent?.();
  fallSilent = undefined;
}

// The voice is the computer's and would go on without the page.
window.addEventListener("pagehide", stopReading);

/** Reads a reply with the computer's own voice, which needs no connection. Null where there is none. */
export function speakerButton(content: string) {
  if (!voice) return null;
  let stop: typeof fallSilent;
  const button = el("button", { className: "icon-button", onclick: toggle });
  draw(false);

  function draw(isRead: boolean) {
    button.title = isRead ? "Stop reading" : "Read aloud";
    fill(button, icon(isRead ? "volume-x" : "volume-2"));
  }
  function toggle() {
    const wasRead = stop !== undefined && stop === fallSilent;
    stopReading();
    if (wasRead) return;
    // A speech that was broken off reports its end late, when another one may have begun.
    const end = () => {
      if (fallSilent !== end) return;
      fallSilent = undefined;
      draw(false);
    };
    stop = fallSilent = end;
    draw(true);
    const words = new SpeechSynthesisUtterance(speakableText(content));
    voice?.speak(Object.assign(words, { lang: "en-GB", rate: 0.95, onend: end, onerror: end }));
  }
  return button;
}
