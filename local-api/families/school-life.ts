import { schoolLife as rows } from "#common/api/school-life.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

/** No account here belongs to a school. */
export const schoolLife = ({ sessions }: Backend) =>
  answering(rows, {
    feed({ context }) {
      sessions.current(context);
      return { member: false };
    },
  });
