import * as z from "zod/mini";
import { list, maybe, post } from "./endpoint.ts";

export type GeneratedQuestion = z.output<typeof question>;

const option = maybe(z.string(), "");

const question = z.object({
  /** Plain text that may hold TeX, as the explanation does. */
  questionText: z.string(),
  options: z.object({ a: option, b: option, c: option, d: option }),
  correctAnswer: z.enum(["a", "b", "c", "d"]),
  explanation: maybe(z.string(), ""),
  topic: maybe(z.string(), ""),
});

export const generatedTests = {
  generate: post("/ai/generate-test", {
    quiet: true,
    body: z.object({
      /** The display name. */
      subject: z.string(),
      /** Empty for the whole subject. */
      topics: z.array(z.string()).check(z.maxLength(8)),
      count: z.union([z.literal(5), z.literal(10), z.literal(15), z.literal(20)]),
      difficulty: z.enum(["easy", "standard", "hard"]),
      examBody: z.literal("jamb"),
    }),
    response: z.object({
      questions: z.optional(list(question)),
      /** The number of generated questions that the server discarded as unusable. */
      dropped: maybe(z.number(), 0),
    }),
  }),
};
