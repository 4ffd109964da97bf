import { type Attempt, attempts as rows } from "#common/api/attempts.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import { refusal } from "../refusal.ts";

const LARGEST_DETAILS = 1_200_000;
const USUAL_COUNT = 50;

/** Sent twice, an attempt is still one. */
export function attempts({ sessions, store }: Backend) {
  const attemptsOf = (owner: string) => store.collection<Attempt>("attempts", owner);
  return answering(rows, {
    add({ body, context }) {
      const { id: owner } = sessions.account(context);
      if (JSON.stringify(body.details).length > LARGEST_DETAILS) throw refusal(413);
      attemptsOf(owner).put(body.id, body);
    },
    newest({ query: { limit = USUAL_COUNT }, context }) {
      const { id: owner } = sessions.account(context);
      const newestFirst = attemptsOf(owner)
        .all()
        .sort((a, b) => b.submittedAt.localeCompare(a.submittedAt));
      return { attempts: newestFirst.slice(0, limit) };
    },
  });
}
