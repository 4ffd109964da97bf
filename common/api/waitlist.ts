import * as z from "zod/mini";
import { get, maybe, post } from "./endpoint.ts";

const success = maybe(z.boolean(), false);

/** For students of a class that has no content yet. Works without an account. */
export const waitlist = {
  join: post("/waitlist/join", {
    quiet: true,
    body: z.object({
      phoneOrEmail: z.string().check(z.minLength(1)),
      requestedStage: z.string(),
      state: z.optional(z.string()),
    }),
    response: z.object({
      success,
      error: maybe(z.string()),
      referralCode: maybe(z.string(), ""),
      position: maybe(z.number(), 1),
    }),
  }),
  stats: get("/waitlist/stats/:code", {
    quiet: true,
    /** `totalJoined` counts the friends who came with this code. */
    response: z.object({ success, position: maybe(z.number()), totalJoined: maybe(z.number()) }),
  }),
};
