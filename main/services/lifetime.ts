import { URL_SCHEME } from "#common/settings.ts";
import { members } from "../contract.ts";
import { type Application, tell } from "./application.ts";
import { QUIT } from "./run-settings.ts";

/** Ends the process with its window, or when it is asked to; the browser never outlives it. */
export function endWithWindow({ shell, log }: Application) {
  let isEnding = false;
  const end = async () => {
    isEnding = true;
    await shell.quit();
    process.exit(0);
  };
  // On macOS an application goes on without a window, until it is quit or its icon is clicked.
  if (process.platform !== "darwin") shell.on("all-windows-closed", end);
  shell.on("browser-gone", () => {
    if (!isEnding) log.error("[main] the browser has ended by itself");
    return end();
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) {
    process.on(signal, () => {
      log.info("[main] asked to end by", signal);
      return end();
    });
  }
  /** Ends it now. */
  return end;
}

/** A second start brings the window forward, with the link that it was started with, or ends it. */
export function welcomeSecondLaunch({ shell, window }: Application, end: () => Promise<void>) {
  shell.on("second-launch", (args) => {
    if (args.includes(QUIT)) return void end();
    const shown = window();
    if (!shown) return;
    shown.focus();
    const link = args.find((arg) => arg.startsWith(`${URL_SCHEME}://`));
    if (link) tell(shown, members.onOAuthCallbackRepeat, link);
  });
}
