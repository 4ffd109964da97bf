import { execFile } from "node:child_process";
import { createRequire } from "node:module";
import { promisify } from "node:util";
import type { ShellOptions } from "../interface.ts";

/** A desktop that has no notifications may take long to say so. */
const PATIENCE_MS = 5000;

const run = promisify(execFile);
const packages = createRequire(import.meta.url);

/** False when the system has no notifications. */
export async function notify(options: ShellOptions, title: string, body: string) {
  try {
    if (process.platform === "linux") await notifyOnLinux(options, title, body);
    // An empty message is refused on both.
    else if (process.platform === "win32") await notifyOnWindows(options, title, body || " ");
    else await notifyOnMac(options, title, body || " ");
    return true;
  } catch {
    return false;
  }
}

const notifyOnLinux = ({ appName, icon }: ShellOptions, title: string, body: string) =>
  run("notify-send", ["--app-name", appName, "--icon", icon, "--", title, body], { timeout: PATIENCE_MS });

/** Up to this one, the codes say what became of the notification: clicked, dismissed, timed out. */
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
  // Brings along the small program that macOS needs for it.
  const notifier: Notifier = packages("node-notifier");
  return promisify(notifier.notify.bind(notifier))({ title, message, icon });
}
