import type { Log } from "./application.ts";

/** How long a launch takes, from the start of the process, in one line of the log. */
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
    /** Asked when the window shows and when the question bank is open; the later of the two writes. */
    reportStartup: () => reportWhen(["shown", "db"], log.info),
  };
}

export type StartupTiming = ReturnType<typeof createStartupTiming>;
