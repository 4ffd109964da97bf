import * as z from "zod/mini";
import { list, maybe, post } from "./endpoint.ts";

export const flashcards = {
  generate: post("/ai/generate-flashcards", {
    body: z.object({
      /** As students call it. */
      subject: z.string(),
      count: z.number(),
    }),
    answer: z.object({
      success: maybe(z.boolean(), false),
      flashcards: list(z.object({ front: z.string(), back: z.string() })),
      /** Why there are none, for the student. */
      error: maybe(z.string()),
    }),
  }),
};
