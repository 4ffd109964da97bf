import { errors as rows } from "#common/api/errors.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

/** Prints error reports to the developer's terminal. */
export const errors = (_: Backend) =>
  answering(rows, {
    report({ body: { reports } }) {
      for (const { surface, message, stack } of reports) console.error(`[${surface}] ${stack ?? message}`);
    },
  });
