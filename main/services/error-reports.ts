import { arch, homedir, release, type } from "node:os";
import type { ErrorReport } from "#common/api/errors.ts";
import { API_ORIGIN, ERROR_REPORTS_PATH } from "#common/settings.ts";

const DEFAULT_URL = `${API_ORIGIN}/api${ERROR_REPORTS_PATH}`;

interface Options {
  request?: typeof globalThis.fetch;
  appVersion?: string;
  url?: string;
  maxPerRun?: number;
  timeoutMs?: number;
  home?: string;
  osVersion?: string;
}

interface Failure {
  surface: string;
  message: string;
  stack?: string;
  fatal?: boolean;
}

/** Sends a report and resolves to true if the server got it. Never rejects. */
export type Report = (failure: Failure) => Promise<boolean>;

/**
 * Sends errors of the main process to the server: anonymously, each message once in a run, without retries.
 */
export function createReporter({
  request = globalThis.fetch,
  appVersion,
  url = DEFAULT_URL,
  maxPerRun = 12,
  timeoutMs = 8000,
  home = homedir(),
  osVersion = `${type()} ${release()} ${arch()}`,
}: Options = {}): { report: Report } {
  const reported = new Set<string>();
  return {
    async report({ surface, message, stack, fatal = false }) {
      if (!message || process.env.VAZUZEVU_NO_TELEMETRY === "1") return false;
      const text = scrub(message, home);
      const key = `${surface}|${text}`;
      if (reported.has(key) || reported.size >= maxPerRun) return false;
      // Added before sending, so that a failed report isn't retried either.
      reported.add(key);
      const report: ErrorReport = {
        platform: "desktop",
        surface: (surface || "main").slice(0, 80),
        message: text,
        stack: stack && scrub(stack, home),
        fatal,
        appVersion,
        osVersion,
      };
      try {
        await request(url, {
          method: "POST",
          headers: { "Content-Type": "application/json" },
          body: JSON.stringify({ reports: [report] }),
          signal: AbortSignal.timeout(timeoutMs),
        });
        return true;
      } catch {
        return false;
      }
    },
  };
}

/** Removes the home folder, which contains the student's name, from paths. */
export function scrub(text: string, home = homedir()) {
  const withoutHome = home ? text.replaceAll(home, "~") : text;
  return withoutHome
    .replace(/[a-z]:[\\/]+users[\\/]+[^\\/\s"']+/gi, "~")
    .replace(/\/(home|Users)\/[^/\s"']+/g, "~");
}
