import { isNetworkError, messageOf } from "#common/failure.ts";
import type { UpdateCheckResult } from "#common/records.ts";
import { DOWNLOAD_PAGE } from "#common/settings.ts";
import { groups } from "../../contract.ts";
import { NoRoom } from "../../disk-space.ts";
import type { ShellWindow, UpdateClient, UpdateOptions } from "../../shell/interface.ts";
import { type Application, type Log, serve, tell } from "../application.ts";
import type { Report } from "../error-reports.ts";
import type { RunSettings } from "../run-settings.ts";
import { throttle } from "../throttle.ts";
import { recordAttempt, resolveAttempt } from "./update-attempt.ts";

export const CHECK_INTERVAL_MS = 4 * 60 * 60 * 1000;
const PROGRESS_LINE_MS = 15_000;

const LOOKS_FOR_WINDOW = 10;
const LOOK_INTERVAL_MS = 3000;
const RELOADS_WATCHED_MS = 30_000;
const NOT_FINISHED = "The last update did not finish installing. Download the latest version to continue.";

interface Options {
  version: string;
  userData?: string;
  report?: Report;
  /** Null if this build doesn't update itself. */
  createClient: ((options: Pick<UpdateOptions, "installs" | "log">) => UpdateClient) | null;
  installs: boolean;
  openDownloadPage(): Promise<void>;
  /** Quits the application. */
  end(): Promise<void>;
}

interface Updater {
  checkNow(): Promise<UpdateCheckResult>;
  restartAndInstall(): void;
}

/** Registers the pages' calls at once; the update client starts later, when the window is shown. */
export function registerUpdater(
  app: Application,
  run: RunSettings,
  report: Report,
  end: () => Promise<void>,
) {
  const { shell, log, version, userData } = app;
  let updater: Updater | null = null;
  serve(shell, groups.updates.checkNow, () => updater?.checkNow() ?? { status: "unavailable" });
  serve(shell, groups.updates.restartAndInstall, () => updater?.restartAndInstall());

  return function start() {
    const { updateFeed: feed, appImage } = run;
    updater = init(app.window, log, {
      version,
      userData,
      report,
      createClient: feed
        ? (options) => shell.createUpdateClient({ ...options, feed, version, appImage })
        : null,
      installs: canSelfInstall(process.platform, { APPIMAGE: appImage }),
      openDownloadPage: () => shell.services.openExternal(DOWNLOAD_PAGE),
      end,
    });
  };
}

/** True if this copy can replace itself: never on macOS, which needs a signature; on Linux only as an AppImage. */
export const canSelfInstall = (platform: NodeJS.Platform, { APPIMAGE }: { APPIMAGE?: string }) =>
  platform === "linux" ? Boolean(APPIMAGE) : platform !== "darwin";

export function init(getMainWindow: () => ShellWindow | null, log: Log, options: Options): Updater {
  const { version, userData, installs, openDownloadPage, end } = options;
  const report = options.report ?? (async () => false);
  let downloaded: string | null = null;
  let isInstalling = false;

  if (!options.createClient) {
    log.warn("[updater] auto-update is disabled: there is no update client in this build");
    return { checkNow: async () => ({ status: "unavailable" }), restartAndInstall() {} };
  }
  const client = options.createClient({
    installs,
    log: {
      info: (...values) => log.info("[updater]", ...values),
      warn: (...values) => log.warn("[updater]", ...values),
    },
  });

  client.on("available", (newer) => {
    log.info("[updater] update available:", newer, installs ? "(downloading)" : "(manual download)");
    if (!installs)
      tell(getMainWindow(), groups.updates.onUpdateManual, { version: newer, url: DOWNLOAD_PAGE });
  });
  client.on(
    "progress",
    throttle(
      PROGRESS_LINE_MS,
      () => false,
      (percent: number) => log.info(`[updater] downloading ${Math.round(percent || 0)}%`),
    ),
  );
  client.on("downloaded", (newer) => {
    log.info("[updater] update downloaded:", newer);
    downloaded = newer;
    tell(getMainWindow(), groups.updates.onUpdateReady, { version: newer });
  });
  client.on("error", (failure) => {
    const message = messageOf(failure);
    log.warn("[updater] error:", message);
    const surface = isInstalling ? "updater:install" : "updater:download";
    // Only the student can make room, so this one is shown even if it happens in the background.
    if (isInstalling || failure instanceof NoRoom) tellFailure(message, failure);
    isInstalling = false;
    if (isNetworkError(message)) return;
    void report({ surface, message: `updater error: ${message}`, stack: failure.stack });
  });

  if (userData) checkLastAttempt(userData);
  void checkNow();
  setInterval(checkNow, CHECK_INTERVAL_MS).unref();
  return { checkNow, restartAndInstall };

  function tellFailure(message: string, failure?: unknown) {
    const room = failure instanceof NoRoom ? { missingMB: failure.missingMB } : {};
    tell(getMainWindow(), groups.updates.onUpdateError, { message, url: DOWNLOAD_PAGE, ...room });
  }

  async function checkNow(): Promise<UpdateCheckResult> {
    if (downloaded) return { status: "ready", version: downloaded };
    try {
      const newer = await client.check();
      if (!newer) return { status: "current" };
      return installs
        ? { status: "downloading", version: newer }
        : { status: "manual", version: newer, url: DOWNLOAD_PAGE };
    } catch (failure) {
      log.warn("[updater] check failed:", messageOf(failure));
      return { status: "error", error: messageOf(failure) };
    }
  }

  function restartAndInstall() {
    if (!installs || !downloaded) return void openDownloadPage().catch(() => {});
    if (isInstalling) return;
    isInstalling = true;
    log.info("[updater] restarting to install", downloaded);
    if (userData) recordAttempt(userData, { from: version, to: downloaded });
    // Lets the reply reach the page first.
    setImmediate(installAndEnd);
  }

  async function installAndEnd() {
    try {
      await client.install();
    } catch (failure) {
      isInstalling = false;
      const message = messageOf(failure);
      log.warn("[updater] could not hand over to the installer:", message);
      tellFailure(message, failure);
      const { stack } = failure as Error;
      return report({
        surface: "updater:install",
        message: `could not hand over to the installer: ${message}`,
        stack,
      });
    }
    await end();
  }

  function checkLastAttempt(userData: string) {
    const outcome = resolveAttempt(userData, version);
    if (outcome.state === "none") return;
    const { from, to } = outcome;
    if (outcome.state === "succeeded") return log.info(`[updater] update installed: ${from} -> ${to}`);
    const message = `update ${from} -> ${to} did not install (still on ${version})`;
    log.warn("[updater]", message);
    void report({ surface: "updater:install-incomplete", message });
    tellOnceShown();
  }

  /** Sends events again after each page load, as a page may not have been loaded yet or is loaded anew. */
  function tellOnceShown() {
    let looks = 0;
    const looking = setInterval(() => {
      looks++;
      const window = getMainWindow();
      const isShown = window && !window.isDestroyed() && !window.isLoading();
      if (isShown || looks === LOOKS_FOR_WINDOW) clearInterval(looking);
      if (!isShown) return;
      tellFailure(NOT_FINISHED);
      const stopWatching = window.on("loaded", () => {
        setTimeout(() => tellFailure(NOT_FINISHED), LOOK_INTERVAL_MS).unref();
      });
      setTimeout(stopWatching, RELOADS_WATCHED_MS).unref();
    }, LOOK_INTERVAL_MS).unref();
  }
}
