import { URL_SCHEME } from "#common/settings.ts";
import { members } from "./contract.ts";
import type { Application } from "./services/application.ts";
import { registerBackup } from "./services/backup.ts";
import * as bankGate from "./services/bank-gate.ts";
import { registerClockCorrections } from "./services/clock-corrections.ts";
import { registerDesktopServices } from "./services/desktop-services.ts";
import { registerDiskReserve } from "./services/disk-reserve.ts";
import type { Report } from "./services/error-reports.ts";
import * as ipcBridge from "./services/ipc-bridge.ts";
import { registerLauncherCheck } from "./services/launcher-check.ts";
import { registerLegacyDatabase } from "./services/legacy-database.ts";
import { endWithWindow, welcomeSecondLaunch } from "./services/lifetime.ts";
import { openLocalDatabase, renewLocalDatabase } from "./services/local-database.ts";
import type { LogFile } from "./services/log.ts";
import { registerPackageDownloads } from "./services/packages/package-downloads.ts";
import { registerPackageInstalls } from "./services/packages/package-installs.ts";
import { registerQuestionImages } from "./services/question-images.ts";
import { registerStudentRecords } from "./services/records/student-records.ts";
import type { RunSettings } from "./services/run-settings.ts";
import { registerRunningTest } from "./services/running-test.ts";
import { registerSessionStore } from "./services/session-store.ts";
import { createStartupTiming } from "./services/startup-timing.ts";
import { registerUpdater } from "./services/updates/updater.ts";
import { createWindow } from "./services/window.ts";
import type { Shell, ShellWindow } from "./shell/interface.ts";

/** Registers all services, and opens the window as soon as the shell has started. */
export async function openApplication(
  run: RunSettings,
  shell: Shell,
  log: LogFile,
  report: Report,
  started: Promise<string>,
) {
  const timing = createStartupTiming(log);
  let window: ShellWindow | null = null;
  const app: Application = { ...run, shell, log, window: () => window };
  const end = endWithWindow(app);
  welcomeSecondLaunch(app, end);
  log.init(app.userData);
  // First, because an update can mend what fails after it.
  const updater = registerUpdater(app, run, report, end);

  // The services that handle pages' calls.
  shell.onMessage(members.log.channel, log.fromRenderer);
  registerSessionStore(app);
  registerDesktopServices(app);
  registerDiskReserve(app);
  registerClockCorrections(app);
  registerLauncherCheck(app, run);
  const setTestOwner = registerRunningTest(app);
  const records = registerStudentRecords(app, setTestOwner);
  shell.beforeEnd(records.backUp);
  registerBackup(app);
  registerPackageDownloads(app);
  registerPackageInstalls(app);
  registerQuestionImages(app);
  ipcBridge.register(app);
  registerLegacyDatabase(app, (wanted) =>
    openLocalDatabase(app, records.subjects, wanted).then(records.takeBank),
  );

  const browser = await started;
  timing.mark("ready");
  log.info("[main] version", app.version, "in", browser);

  const opened = openWindow();
  // The bank is opened after the first paint, because this thread can't serve the page's files meanwhile. The legacy
  // pages open it themselves.
  if (app.mode !== "legacy") {
    bankGate.setReady(
      opened
        .then(firstSight)
        .then(() => openLocalDatabase(app, records.subjects))
        .then(records.takeBank)
        .then(reportReady),
    );
    bankGate.renewWith((damaged, damage) => {
      records.leaveBank();
      return renewLocalDatabase(app, damaged, records.subjects(), damage).then(records.takeBank);
    });
  }
  shell.on("activate", () => window ?? openWindow());
  // Links should not open a run without a window.
  if (!run.headless) void shell.registerUrlScheme(URL_SCHEME, run.startCommand);
  await firstSight(await opened);
  updater.beginChecks();

  async function openWindow() {
    const opened = await createWindow(app, timing);
    window = opened;
    timing.mark("window");
    opened.on("closed", () => {
      window = null;
    });
    return opened;
  }

  function reportReady<Bank>(bank: Bank) {
    timing.mark("db");
    timing.reportStartup();
    return bank;
  }
}

/** Resolves at the first paint, or once the page is loaded, as a hidden window doesn't paint. */
const firstSight = (window: ShellWindow) =>
  new Promise<void>((resolve) => {
    window.on("first-paint", resolve);
    window.on("loaded", resolve);
  });
