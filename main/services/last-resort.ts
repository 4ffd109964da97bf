import { isNetworkError } from "#common/failure.ts";
import type { Log } from "./application.ts";
import type { Report } from "./error-reports.ts";

/** Keeps the process alive after an error that nobody handled: the student's test goes on. */
export function keepRunning(log: Log, report: Report) {
  // Whoever reads the terminal's lines may end first. As an error, that would be logged there too, for ever.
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
