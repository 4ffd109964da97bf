import * as z from "zod/mini";
import { maybe, post } from "./endpoint.ts";

/** Help with a finished test, in markdown. It is open to everybody. */
export const studyHelp = {
  explain: post("/ai/explain", {
    quiet: true,
    body: z.object({
      questionText: z.string(),
      /** Option texts by letter, "a" to "e". */
      options: z.record(z.string(), z.string()),
      correctAnswer: z.string(),
      /** Empty if the question wasn't answered. */
      userAnswer: z.string(),
      /** The display name. */
      subject: z.string(),
    }),
    response: z.object({
      success: maybe(z.boolean(), false),
      explanation: maybe(z.string(), ""),
      error: maybe(z.string()),
    }),
  }),
  notes: post("/ai/study-notes", {
    quiet: true,
    body: z.object({
      subjects: z.array(z.string()),
      wrongItems: z.array(
        z.object({
          questionText: z.string(),
          subject: z.string(),
          correctAnswer: z.string(),
          explanation: z.string(),
        }),
      ),
    }),
    response: z.object({
      success: maybe(z.boolean(), false),
      notes: maybe(z.string(), ""),
      error: maybe(z.string()),
    }),
  }),
};
