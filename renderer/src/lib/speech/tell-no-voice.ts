import { tell } from "../tell.ts";

export const NO_VOICE =
  "This computer has no voice to read aloud with, and Vazuzevu's own voice is off or can't be reached.";

/** Says why nothing is read aloud, after a press that asked for it. */
export const tellNoVoice = () => tell.warning(NO_VOICE, { id: "no-voice" });
