import { execFile } from "node:child_process";
import { createRequire } from "node:module";
import { promisify } from "node:util";
import type { ShellOptions } from "../interface.ts";

/** A desktop that has no notifications may take long to say so. */
const PATIENCE_MS = 5000;

interface Notifier {
  notify(options: Record<string, unknown>, done: (failure: Error | null) => void): void;
}

/** False when the system has no notifications. */
export async function notify({ appId, appName, icon }: ShellOptions, title: string, body: string) {
  try {
    if (process.platform === "linux") {
      await promisify(execFile)("notify-send", ["--app-name", appName, "--icon", icon, "--", title, body], {
        timeout: PATIENCE_MS,
      });
      return true;
    }
    // Brings the small programs along that Windows and macOS need for it.
    const notifier: Notifier = createRequire(import.meta.url)("node-notifier");
    return await new Promise<boolean>((resolve) => {
      // An empty message is refused there.
      notifier.notify({ appID: appId, title, message: body || " ", icon }, (failure) => resolve(!failure));
    });
  } catch {
    return false;
  }
}
