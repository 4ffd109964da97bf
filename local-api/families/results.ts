import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";

const count = z.int().min(0);
const result = z.looseObject({
  subject: z.string(),
  score: z.number(),
  total: count,
  correct: count,
  wrong: count,
  timeTakenSeconds: count,
  questionIds: z.array(z.string()),
  answers: z.record(z.string(), z.enum(["a", "b", "c", "d", "e"])),
});

/** Results as the older test player sends them. */
export const results = ({ sessions, store }: Backend) =>
  new Hono().post("/content/submit-results", async (context) => {
    const { id: owner } = sessions.account(context);
    const given = await bodyOf(context, result);
    store.collection("results", owner).put(new Date().toISOString(), given);
    return context.json({});
  });
