import { execFile } from "node:child_process";
import { createRequire } from "node:module";
import { promisify } from "node:util";
import type { ShellOptions } from "../interface.ts";

/** Desktops without notifications may take long to fail. */
const TIMEOUT_MS = 5000;

const run = promisify(execFile);
const packages = createRequire(import.meta.url);

/** Returns false if the system can't show notifications. */
export async function notify(options: ShellOptions, title: string, body: string) {
  try {
    if (process.platform === "linux") await notifyOnLinux(options, title, body);
    // Both platforms reject an empty message.
    else if (process.platform === "win32") await notifyOnWindows(options, title, body || " ");
    else await notifyOnMac(options, title, body || " ");
    return true;
  } catch {
    return false;
  }
}

const notifyOnLinux = ({ appName, icon }: ShellOptions, title: string, body: string) =>
  run("notify-send", ["--app-name", appName, "--icon", icon, "--", title, body], { timeout: TIMEOUT_MS });

/** Exit codes up to this one mean that the notification was shown (clicked, dismissed, timed out). */
const LAST_CODE_OF_SHOWN = 5;

async function notifyOnWindows({ appId, icon }: ShellOptions, title: string, body: string) {
  const toaster = packages.resolve("node-notifier/vendor/snoreToast/snoretoast-x64.exe");
  await run(toaster, ["-t", title, "-m", body, "-p", icon, "-appID", appId]).catch((ending) => {
    if (typeof ending.code !== "number" || ending.code > LAST_CODE_OF_SHOWN) throw ending;
  });
}

interface Notifier {
  notify(options: Record<string, unknown>, done: (failure: Error | null) => void): void;
}

function notifyOnMac({ icon }: ShellOptions, title: string, message: string) {
  // This package includes the helper program that macOS needs.
  const notifier: Notifier = packages("node-notifier");
  return promisify(notifier.notify.bind(notifier))({ title, message, icon });
}
