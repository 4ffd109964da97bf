import * as z from "zod/mini";
import { confirmation, post } from "./endpoint.ts";

const letter = z.string().check(z.regex(/^[A-Z]$/));

/** Problem reports on questions. */
export const questionReports = {
  send: post("/questions/:id/report", {
    quiet: true,
    body: z.object({
      category: z.string().check(z.minLength(1)),
      description: z.optional(z.string().check(z.maxLength(2000))),
      suggestedAnswer: z.optional(letter),
      mode: z.enum(["study", "exam"]),
      selectedOption: z.optional(letter),
      attemptRef: z.optional(z.string()),
      platform: z.literal("desktop"),
      /** Stays the same for retries, so that the server stores the report once. */
      clientRequestId: z.string().check(z.minLength(1)),
    }),
    response: confirmation,
  }),
};
