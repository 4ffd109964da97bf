import { schoolLife as endpoints, type SchoolAssignment, type SchoolFeed } from "#common/api/school-life.ts";
import type { Account } from "../accounts.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";
import { STUDENT } from "../seed.ts";
import { worldAsOf } from "../world.ts";

interface HandedIn {
  submission: NonNullable<SchoolAssignment["submission"]>;
  /** Stored but never shown, as this server has no teachers. */
  responseText: string;
}

/** Only the test student belongs to a school. */
export function schoolLife({ sessions, store }: Backend) {
  const workOf = ({ id }: Account) => store.collection<HandedIn>("homework", id);

  function assignmentsOf(account: Account) {
    if (account.email !== STUDENT.email) return [];
    const work = workOf(account);
    return worldAsOf<SchoolFeed>(store, "school").assignments.map((assignment) => ({
      ...assignment,
      submission: work.get(String(assignment.id))?.submission ?? assignment.submission,
    }));
  }

  return routesFor(endpoints, {
    feed({ context }) {
      const account = sessions.account(context);
      if (account.email !== STUDENT.email) return { member: false };
      return {
        ...worldAsOf<SchoolFeed>(store, "school"),
        assignments: assignmentsOf(account),
        member: true,
        syncedAt: new Date().toISOString(),
      };
    },
    handIn({ params, body: { responseText }, context }) {
      const account = sessions.account(context);
      const assignment = assignmentsOf(account).find(({ id }) => String(id) === params.id);
      if (!assignment) throw httpError(404, { error: "Your school has not set this homework." });
      const submitted_at = new Date().toISOString();
      workOf(account).put(params.id, { submission: { status: "submitted", submitted_at }, responseText });
      return { late: Boolean(assignment.due_at) && submitted_at > String(assignment.due_at) };
    },
  });
}
