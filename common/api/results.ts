import * as z from "zod/mini";
import { confirmation, post } from "./endpoint.ts";

const count = z.int().check(z.minimum(0));

/** The endpoint that older versions used for results. */
export const results = {
  submit: post("/content/submit-results", {
    quiet: true,
    body: z.looseObject({
      subject: z.string(),
      score: z.number(),
      total: count,
      correct: count,
      wrong: count,
      timeTakenSeconds: count,
      questionIds: z.array(z.string()),
      answers: z.record(z.string(), z.string().check(z.regex(/^[a-z]$/))),
    }),
    response: confirmation,
  }),
};
