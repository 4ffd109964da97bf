import type { Log } from "./application.ts";

/** Keeps the process alive after an error that nobody handled: the student's test goes on. */
export function keepRunning(log: Log) {
  process.on("uncaughtException", (error) => {
    log.error("[main] uncaughtException:", error?.stack ?? String(error));
  });
  process.on("unhandledRejection", (reason) => {
    const error = reason instanceof Error ? reason : new Error(String(reason));
    log.warn("[main] unhandledRejection:", error.stack ?? error.message);
  });
}
