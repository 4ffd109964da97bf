import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf, queryOf } from "../checked.ts";
import { refusal } from "../refusal.ts";

const LARGEST_DETAILS = 1_200_000;
const count = z.int().min(0);

const attempt = z.looseObject({
  id: z.string().min(8),
  subject: z.string(),
  mode: z.enum([
    "past_paper",
    "mock",
    "exam",
    "topic",
    "weak_areas",
    "daily_challenge",
    "ai_generated",
    "mistakes",
    "practice",
  ]),
  total: count,
  correct: count,
  wrong: count,
  timeTakenSeconds: count,
  questionIds: z.array(z.string()),
  answers: z.record(z.string(), z.enum(["A", "B", "C", "D", "E"])),
  submittedAt: z.iso.datetime(),
  details: z.looseObject({}),
});

/** The results of tests, one a subject. Sent twice, an attempt is still one. */
export function attempts({ sessions, store }: Backend) {
  const attemptsOf = (owner: string) => store.collection<z.output<typeof attempt>>("attempts", owner);
  return new Hono()
    .post("/me/attempts", async (context) => {
      const { id: owner } = sessions.account(context);
      const given = await bodyOf(context, attempt);
      if (JSON.stringify(given.details).length > LARGEST_DETAILS) throw refusal(413);
      attemptsOf(owner).put(given.id, given);
      return context.json({});
    })
    .get("/me/attempts", (context) => {
      const { id: owner } = sessions.account(context);
      const { limit } = queryOf(
        context,
        z.object({ limit: z.coerce.number().int().min(1).max(200).default(50) }),
      );
      const newestFirst = attemptsOf(owner)
        .all()
        .sort((a, b) => b.submittedAt.localeCompare(a.submittedAt));
      return context.json({ attempts: newestFirst.slice(0, limit) });
    });
}
