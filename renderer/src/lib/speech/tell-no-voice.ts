import { tell } from "../tell.ts";

let isTold = false;

/** Says why nothing is read aloud, after a press that asked for it. */
export function tellNoVoice() {
  isTold = true;
  tell.warning(
    "This computer has no voice to read aloud with, and Vazuzevu's own voice is off or can't be reached.",
    { id: "no-voice" },
  );
}

/** For narration that starts by itself: its words are on the screen, so one message is enough. */
export function tellNoVoiceOnce() {
  if (!isTold) tellNoVoice();
}
