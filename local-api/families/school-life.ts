import { schoolLife as rows, type SchoolFeed } from "#common/api/school-life.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import { STUDENT } from "../seed.ts";
import { worldAsOf } from "../world.ts";

/** The student who is set up belongs to the written school, and nobody else to any. */
export const schoolLife = ({ sessions, store }: Backend) =>
  answering(rows, {
    feed({ context }) {
      const { email } = sessions.account(context);
      if (email !== STUDENT.email) return { member: false };
      return { ...worldAsOf<SchoolFeed>(store, "school"), member: true, syncedAt: new Date().toISOString() };
    },
  });
