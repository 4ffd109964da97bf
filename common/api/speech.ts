import * as z from "zod/mini";
import { get, list, maybe, post } from "./endpoint.ts";

/** Text to speech with the server's voices, which sound more natural than the computer's. */
export const speech = {
  voices: get("/ai/voices", {
    quiet: true,
    response: z.object({ voices: list(z.string()), defaultVoice: maybe(z.nullable(z.string()), null) }),
  }),
  /** Returns the audio. */
  say: post("/ai/speech", {
    quiet: true,
    body: z.object({ text: z.string(), voice: z.optional(z.string()), feature: z.string() }),
    response: "blob",
  }),
};
