import { isNetworkError } from "#common/failure.ts";
import type { Log } from "./application.ts";
import type { Report } from "./error-reports.ts";

/** Logs unhandled errors instead of exiting, so that a student's test isn't interrupted. */
export function keepRunning(log: Log, report: Report) {
  // The terminal may be closed first. Without these listeners, writing the error to it would cause the next error.
  for (const terminal of [process.stdout, process.stderr]) terminal.on("error", () => {});

  process.on("uncaughtException", (error) => {
    log.error("[main] uncaughtException:", error?.stack ?? String(error));
    const { message = String(error), stack } = error ?? {};
    void report({ surface: "main:uncaughtException", message, stack, fatal: true });
  });
  process.on("unhandledRejection", (reason) => {
    const error = reason instanceof Error ? reason : new Error(String(reason));
    log.warn("[main] unhandledRejection:", error.stack ?? error.message);
    if (isNetworkError(error.message)) return;
    void report({ surface: "main:unhandledRejection", message: error.message, stack: error.stack });
  });
}
