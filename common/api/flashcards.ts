import * as z from "zod/mini";
import { list, maybe, post } from "./endpoint.ts";

export const flashcards = {
  generate: post("/ai/generate-flashcards", {
    quiet: true,
    body: z.object({
      /** The display name. */
      subject: z.string(),
      count: z.number(),
    }),
    response: z.object({
      success: maybe(z.boolean(), false),
      flashcards: list(z.object({ front: z.string(), back: z.string() })),
      /** A message for the student if there are no cards. */
      error: maybe(z.string()),
    }),
  }),
};
