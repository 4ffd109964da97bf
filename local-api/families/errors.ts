import { errors as endpoints } from "#common/api/errors.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

/** Prints error reports to the developer's terminal. */
export const errors = (_: Backend) =>
  routesFor(endpoints, {
    report({ body: { reports } }) {
      for (const { surface, message, stack } of reports) console.error(`[${surface}] ${stack ?? message}`);
    },
  });
