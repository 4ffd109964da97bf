import * as z from "zod/mini";
import { ERROR_REPORTS_PATH } from "../settings.ts";
import { post } from "./endpoint.ts";

/** An error report, from the main process or a page. */
const report = z.object({
  platform: z.literal("desktop"),
  /** Where it happened: a page's route, or a part of the main process. */
  surface: z.string(),
  message: z.string(),
  stack: z.optional(z.string()),
  fatal: z.boolean(),
  appVersion: z.optional(z.string()),
  osVersion: z.optional(z.string()),
});

export type ErrorReport = z.output<typeof report>;

export const errors = {
  report: post(ERROR_REPORTS_PATH, {
    quiet: true,
    body: z.object({ reports: z.array(report).check(z.minLength(1), z.maxLength(10)) }),
  }),
};
