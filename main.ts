import "./scripts/node-version.mjs";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { messageOf } from "#common/failure.ts";
import { APP_ID, APP_NAME, ERROR_REPORTS_PATH } from "#common/settings.ts";
import { servePages } from "./main/services/app-pages.ts";
import { makeRoom } from "./main/services/disk-room.ts";
import { createReporter } from "./main/services/error-reports.ts";
import { keepRunning } from "./main/services/last-resort.ts";
import { createLog } from "./main/services/log.ts";
import { originsWithOurHeaders, responseHeaders } from "./main/services/response-headers.ts";
import { QUIT, runSettings } from "./main/services/run-settings.ts";
import { createShell } from "./main/shell/shell.ts";

const log = createLog();

// The built file runs from dist/, so the application's folder is the one above it.
const run = runSettings(fileURLToPath(new URL("..", import.meta.url)), process.env);
const { report } = createReporter({
  appVersion: run.version,
  url: `${run.apiOrigin}/api${ERROR_REPORTS_PATH}`,
});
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
const isFirst = await shell.requestSingleInstance().catch(giveUp);
// Nothing has been started yet, so there is nothing to clean up.
if (!isFirst || process.argv.includes(QUIT)) process.exit(0);

makeRoom(run.userData);
// The browser's start takes longest, so everything else is imported while it runs.
const started = shell.start();
// `openApplication` handles a failure, once it is imported.
started.catch(() => {});
await import("./main/open-application.ts")
  .then(({ openApplication }) => openApplication(run, shell, log, report, started))
  .catch(giveUp);

/** Without a window, the error is shown in the terminal and as a notification. A newer version may mend it. */
async function giveUp(failure: unknown): Promise<never> {
  process.exitCode = 1;
  console.error(messageOf(failure));
  // On Windows, the launcher shows the last line as soon as it reads this byte, which no text contains.
  if (run.isWatched) process.stderr.write(Buffer.of(0xff));
  else if (!run.headless) await shell.services.notify(APP_NAME, messageOf(failure));
  await shell.quit();
  process.exit();
}
