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

/** True when the report went out. It never fails, and nobody waits for it. */
export type Report = (failure: Failure) => Promise<boolean>;

/**
 * Tells the server of the main process's own failures: without a name, an account or a device, each
 * message once a run, at once or never.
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
      // Before it is sent, so that one which fails to go out is not tried again either.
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

/** Takes the student's name out of every path. */
export function scrub(text: string, home = homedir()) {
  const withoutHome = home ? text.replaceAll(home, "~") : text;
  return withoutHome
    .replace(/[a-z]:[\\/]+users[\\/]+[^\\/\s"']+/gi, "~")
    .replace(/\/(home|Users)\/[^/\s"']+/g, "~");
}
