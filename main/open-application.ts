import { URL_SCHEME } from "../common/settings.ts";
import { members } from "./contract.ts";
import type { Application } from "./services/application.ts";
import { registerBackup } from "./services/backup.ts";
import { registerDesktopServices } from "./services/desktop-services.ts";
import * as ipcBridge from "./services/ipc-bridge.ts";
import { registerLegacyDatabase } from "./services/legacy-database.ts";
import { endWithWindow, welcomeSecondLaunch } from "./services/lifetime.ts";
import { openLocalDatabase } from "./services/local-database.ts";
import type { LogFile } from "./services/log.ts";
import { registerPackageDownloads } from "./services/package-downloads.ts";
import { registerPackageInstalls } from "./services/package-installs.ts";
import { registerQuestionImages } from "./services/question-images.ts";
import type { RunSettings } from "./services/run-settings.ts";
import { registerRunningTest } from "./services/running-test.ts";
import { registerSessionStore } from "./services/session-store.ts";
import { createStartupTiming } from "./services/startup-timing.ts";
import { createWindow } from "./services/window.ts";
import type { Shell, ShellWindow } from "./shell/interface.ts";

/** Answers the pages, and shows them as soon as the shell has started. */
export async function openApplication(run: RunSettings, shell: Shell, log: LogFile, started: Promise<void>) {
  const timing = createStartupTiming(log);
  let window: ShellWindow | null = null;
  const app: Application = { ...run, shell, log, window: () => window };
  endWithWindow(app);
  welcomeSecondLaunch(app);

  // What pages may ask for, each answered by a service of its own.
  shell.onMessage(members.log.channel, log.fromRenderer);
  registerSessionStore(app);
  registerDesktopServices(app);
  registerRunningTest(app);
  registerBackup(app);
  registerPackageDownloads(app);
  registerPackageInstalls(app);
  registerQuestionImages(app);
  ipcBridge.register(app);
  registerLegacyDatabase(app);

  await started;
  timing.mark("ready");
  log.init(app.userData);

  const opened = openWindow();
  // Only now, so that nobody looks at an empty window while the bank is opened. The legacy pages open it
  // themselves.
  if (app.mode !== "legacy") {
    ipcBridge.setReady(opened.then(() => openLocalDatabase(app)).then(reportReady));
  }
  shell.on("activate", () => window ?? openWindow());
  // A run that shows no window is no place for a link to lead to.
  if (!run.headless) void shell.registerUrlScheme(URL_SCHEME, process.argv.slice(0, 2));
  await opened;

  async function openWindow() {
    window = await createWindow(app, timing);
    timing.mark("window");
    window.on("closed", () => {
      window = null;
    });
  }

  function reportReady<Bank>(bank: Bank) {
    timing.mark("db");
    timing.reportStartup();
    return bank;
  }
}
