import { existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join, resolve } from "node:path";
import { API_ORIGIN, APP_NAME, apiOrigin, LOCAL_API_PORT, UPDATE_FEED } from "#common/settings.ts";
import type { RendererMode } from "./application.ts";

/** Asks the running application to end: the installer of another version needs its place. */
export const QUIT = "--quit";

/** What is decided once for the whole run. Only a run from the sources listens to the environment. */
export function runSettings(folder: string, environment: NodeJS.ProcessEnv) {
  const isPackaged = !existsSync(join(folder, "main.ts"));
  const env = isPackaged ? {} : environment;
  const localApi = `http://127.0.0.1:${env.VAZUZEVU_LOCAL_API_PORT ?? LOCAL_API_PORT}`;
  const { version } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  return {
    folder,
    isPackaged,
    version: version as string,
    mode: rendererMode(env.VAZUZEVU_RENDERER),
    userData: env.VAZUZEVU_USER_DATA ? resolve(env.VAZUZEVU_USER_DATA) : userDataFolder(environment),
    ...startedBy(folder, environment),
    updateFeed: isPackaged ? UPDATE_FEED : localFeed(env.VAZUZEVU_UPDATE_FEED),
    apiOrigin: isPackaged ? API_ORIGIN : apiOrigin(localApi, isPackaged),
    headless: env.VAZUZEVU_HEADLESS === "1",
    debugPort: env.VAZUZEVU_DEBUG_PORT ? Number(env.VAZUZEVU_DEBUG_PORT) : undefined,
  };
}

export type RunSettings = ReturnType<typeof runSettings>;

/**
 * What starts the application again: students have one file for it, developers a script and Node.js. The launcher
 * of Windows watches the run that it has started, and shows why one couldn't go on.
 */
function startedBy(folder: string, { APPDIR, APPIMAGE }: NodeJS.ProcessEnv) {
  const launcher = join(folder, "Vazuzevu.exe");
  if (process.platform === "win32" && existsSync(launcher)) {
    return { startCommand: [launcher], isWatched: true };
  }
  // They may be another program's, such as an editor in whose terminal this one was started.
  if (APPIMAGE && APPDIR && resolve(APPDIR) === resolve(folder)) {
    return { startCommand: [APPIMAGE], appImage: APPIMAGE };
  }
  return { startCommand: process.argv.slice(0, 2) };
}

/** A run from the sources is updated by Git, unless a server on this computer is to try it. */
function localFeed(wanted: string | undefined) {
  const isLocal = wanted && URL.canParse(wanted) && new URL(wanted).hostname === "127.0.0.1";
  return isLocal ? wanted : null;
}

const rendererMode = (wanted: string | undefined): RendererMode =>
  wanted === "development" || wanted === "legacy" ? wanted : "shipping";

function userDataFolder(env: NodeJS.ProcessEnv) {
  const home = homedir();
  if (process.platform === "win32") return join(env.APPDATA ?? join(home, "AppData", "Roaming"), APP_NAME);
  if (process.platform === "darwin") return join(home, "Library", "Application Support", APP_NAME);
  return join(env.XDG_CONFIG_HOME || join(home, ".config"), APP_NAME);
}
