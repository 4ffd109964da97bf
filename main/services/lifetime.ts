import { URL_SCHEME } from "#common/settings.ts";
import { members } from "../contract.ts";
import { type Application, tell } from "./application.ts";
import { QUIT } from "./run-settings.ts";

/** Quits when the window is closed or a signal arrives, and ends the browser, too. */
export function endWithWindow({ shell, log }: Application) {
  let isEnding = false;
  const end = async () => {
    isEnding = true;
    await shell.quit();
    process.exit(0);
  };
  // On macOS an application keeps running without a window.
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
  /** Quits now. */
  return end;
}

/** On a second launch, focuses the window and opens the link in its arguments, or quits if asked to. */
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
