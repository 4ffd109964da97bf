import * as z from "zod/mini";
import { list, post } from "./endpoint.ts";

export const flashcards = {
  generate: post("/ai/generate-flashcards", {
    body: z.object({
      /** As students call it. */
      subject: z.string(),
      count: z.number(),
    }),
    answer: z.object({
      success: z.catch(z.boolean(), false),
      flashcards: list(z.object({ front: z.string(), back: z.string() })),
      /** Why there are none, for the student. */
      error: z.catch(z.optional(z.string()), undefined),
    }),
  }),
};
