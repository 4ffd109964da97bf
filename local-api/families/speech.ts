import { speech as rows } from "#common/api/speech.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import { refusal } from "../refusal.ts";

/** Always fails, as there is no speech synthesis here; the application then uses the computer's own voice. */
export const speech = ({ sessions }: Backend) =>
  answering(rows, {
    voices({ context }) {
      sessions.current(context);
      return { voices: [], defaultVoice: null };
    },
    say({ context }) {
      sessions.current(context);
      throw refusal(503, { error: "This server can't read aloud." });
    },
  });
