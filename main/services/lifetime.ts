import { URL_SCHEME } from "#common/settings.ts";
import { members } from "../contract.ts";
import type { Shell } from "../shell/interface.ts";
import { type Application, tell } from "./application.ts";
import { QUIT } from "./run-settings.ts";

type End = Shell["quit"];

/** Quits when the window is closed or a signal arrives, and ends the browser, too. */
export function endWithWindow({ shell, log }: Application) {
  let ending: Promise<void> | null = null;
  // Ending the browser closes the window, which asks to end again.
  const end: End = (options) => {
    ending ??= shell.quit(options).then(() => process.exit());
    return ending;
  };
  // On macOS an application keeps running without a window.
  if (process.platform !== "darwin") shell.on("all-windows-closed", () => end());
  shell.on("browser-gone", () => {
    log.error("[main] the browser has ended by itself");
    return end();
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) {
    process.on(signal, () => {
      log.info("[main] asked to end by", signal);
      shell.hurry();
      return end();
    });
  }
  /** Quits now. */
  return end;
}

/** On a second launch, focuses the window and opens the link in its arguments, or quits if asked to. */
export function welcomeSecondLaunch({ shell, window }: Application, end: End) {
  shell.on("second-launch", (args) => {
    // The installer or the uninstaller asks for this, and an update would undo what it does.
    if (args.includes(QUIT)) return void end({ installsUpdate: false });
    const shown = window();
    if (!shown) return;
    shown.focus();
    const link = args.find((arg) => arg.startsWith(`${URL_SCHEME}://`));
    if (link) tell(shown, members.onOAuthCallbackRepeat, link);
  });
}
