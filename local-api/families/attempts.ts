import { randomUUID } from "node:crypto";
import { type Attempt, attempts as endpoints } from "#common/api/attempts.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

const LARGEST_DETAILS = 1_200_000;
const USUAL_COUNT = 50;

/** Uploads are idempotent. */
export function attempts({ sessions, store }: Backend) {
  const attemptsOf = (owner: string) => store.collection<Attempt>("attempts", owner);
  const versionsOf = (owner: string) => store.collection<string>("attempts-version", owner);
  const changed = (owner: string) => {
    const version = `"${randomUUID()}"`;
    versionsOf(owner).put("current", version);
    return version;
  };
  const version = (owner: string) => versionsOf(owner).get("current") ?? changed(owner);

  return routesFor(endpoints, {
    add({ body, context }) {
      const { id: owner } = sessions.account(context);
      if (JSON.stringify(body.details).length > LARGEST_DETAILS) throw httpError(413);
      const versionBefore = version(owner);
      attemptsOf(owner).put(body.id, body);
      return { versionBefore, version: changed(owner) };
    },
    newest({ query: { limit = USUAL_COUNT }, context }) {
      const { id: owner } = sessions.account(context);
      const newestFirst = attemptsOf(owner)
        .all()
        .sort((a, b) => b.submittedAt.localeCompare(a.submittedAt));
      context.header("ETag", version(owner));
      return { attempts: newestFirst.slice(0, limit) };
    },
  });
}
