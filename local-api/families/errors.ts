import { errors as rows } from "#common/api/errors.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

/** Errors of the application, shown in the terminal of whoever is developing it. */
export const errors = (_: Backend) =>
  answering(rows, {
    report({ body: { reports } }) {
      for (const { surface, message, stack } of reports) console.error(`[${surface}] ${stack ?? message}`);
    },
  });
