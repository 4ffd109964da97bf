import { speech as endpoints } from "#common/api/speech.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

/** Always fails, as there is no speech synthesis here; the application then uses the computer's own voice. */
export const speech = ({ sessions }: Backend) =>
  routesFor(endpoints, {
    voices({ context }) {
      sessions.current(context);
      return { voices: [], defaultVoice: null };
    },
    say({ context }) {
      sessions.current(context);
      throw httpError(503, { error: "This server can't read aloud." });
    },
  });
