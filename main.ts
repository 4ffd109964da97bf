import { readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { messageOf } from "./common/failure.ts";
import { APP_ID, APP_NAME, URL_SCHEME } from "./common/settings.ts";
import { servePages } from "./main/services/app-pages.ts";
import type { Application } from "./main/services/application.ts";
import { registerBackup } from "./main/services/backup.ts";
import { registerDesktopServices } from "./main/services/desktop-services.ts";
import { createReporter } from "./main/services/error-reports.ts";
import * as ipcBridge from "./main/services/ipc-bridge.ts";
import { keepRunning } from "./main/services/last-resort.ts";
import { registerLegacyDatabase } from "./main/services/legacy-database.ts";
import { endWithWindow, secondLaunch } from "./main/services/lifetime.ts";
import { openLocalDatabase } from "./main/services/local-database.ts";
import { createLog, registerLog } from "./main/services/log.ts";
import { registerPackageDownloads } from "./main/services/package-downloads.ts";
import { registerPackageInstalls } from "./main/services/package-installs.ts";
import { registerQuestionImages } from "./main/services/question-images.ts";
import { originsWithOurHeaders, responseHeaders } from "./main/services/response-headers.ts";
import { runSettings } from "./main/services/run-settings.ts";
import { registerRunningTest } from "./main/services/running-test.ts";
import { registerSessionStore } from "./main/services/session-store.ts";
import { createStartupTiming } from "./main/services/startup-timing.ts";
import { createWindow } from "./main/services/window.ts";
import type { ShellWindow } from "./main/shell/interface.ts";
import { createShell } from "./main/shell/shell.ts";

const log = createLog();
const timing = createStartupTiming(log);

// The built file runs from dist/, so the application's folder is the one above it.
const run = runSettings(fileURLToPath(new URL("..", import.meta.url)), process.env);
const { report } = createReporter({ appVersion: run.version, url: `${run.apiOrigin}/api/errors` });
keepRunning(log, report);

const shell = createShell({
  ...run,
  appId: APP_ID,
  appName: APP_NAME,
  icon: join(run.folder, "build/icon.png"),
  bridgeScript: readFileSync(join(run.folder, "dist/bridge.js"), "utf8"),
  serve: servePages(run),
  responseHeaders: responseHeaders(run),
  apiOrigins: originsWithOurHeaders(run),
});
let window: ShellWindow | null = null;
const app: Application = { ...run, shell, log, window: () => window };

if (!(await shell.requestSingleInstance((args) => secondLaunch(app, args)))) process.exit(0);
endWithWindow(app);

// What pages may ask for, each answered by a service of its own.
registerLog(shell, log);
registerSessionStore(app);
registerDesktopServices(app);
registerRunningTest(app);
registerBackup(app);
registerPackageDownloads(app);
registerPackageInstalls(app);
registerQuestionImages(app);
ipcBridge.register(app);
registerLegacyDatabase(app);

await shell.start().catch(giveUp);
timing.mark("ready");
log.init(app.userData);

const opened = openWindow().catch(giveUp);
// Only now, so that nobody looks at an empty window while the bank is opened. The legacy pages open it
// themselves.
if (app.mode !== "legacy") {
  ipcBridge.setReady(opened.then(() => openLocalDatabase(app)).then(reportReady));
}
shell.on("activate", () => window ?? openWindow());
// A run that shows no window is no place for a link to lead to.
if (!run.headless) void shell.registerUrlScheme(URL_SCHEME, process.argv.slice(0, 2));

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

/** Nothing can be shown, so the reason goes to whoever started the application. */
function giveUp(failure: unknown): never {
  console.error(messageOf(failure));
  process.exit(1);
}
