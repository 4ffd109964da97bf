import type { Log } from "./application.ts";

/** Logs how long the start took, in one line. */
export function createStartupTiming(log: Log, ageMs = () => performance.now()) {
  const marks = new Map<string, number>();
  let isReported = false;

  const reportWhen = (names: string[], write: (line: string) => void) => {
    if (isReported || !names.every((name) => marks.has(name))) return;
    isReported = true;
    write(`[startup] ${[...marks].map(([name, ms]) => `${name}=${ms}ms`).join(" ")}`);
  };
  return {
    mark(name: string) {
      const ms = marks.get(name) ?? Math.round(ageMs());
      marks.set(name, ms);
      return ms;
    },
    reportWhen,
    /** Called when the window shows and when the question bank is open; the second call writes the line. */
    reportStartup: () => reportWhen(["shown", "db"], log.info),
  };
}

export type StartupTiming = ReturnType<typeof createStartupTiming>;
