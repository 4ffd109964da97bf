import { existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join, resolve } from "node:path";
import { APP_NAME, apiOrigin, LOCAL_API_PORT, UPDATE_FEED } from "#common/settings.ts";
import type { RendererMode } from "./application.ts";

/** Command-line flag that makes the running application quit, so that an installer can replace it. */
export const QUIT = "--quit";

/** The settings of this run. Most environment variables only count in a run from the sources. */
export function runSettings(folder: string, environment: NodeJS.ProcessEnv) {
  const isPackaged = !existsSync(join(folder, "main.ts"));
  const env = isPackaged ? {} : environment;
  const localApi = `http://127.0.0.1:${env.VAZUZEVU_LOCAL_API_PORT ?? LOCAL_API_PORT}`;
  const api = apiOrigin(localApi, isPackaged);
  const { version } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  return {
    folder,
    isPackaged,
    version: version as string,
    mode: rendererMode(env.VAZUZEVU_RENDERER),
    userData: env.VAZUZEVU_USER_DATA ? resolve(env.VAZUZEVU_USER_DATA) : userDataFolder(environment),
    ...startedBy(folder, environment),
    updateFeed: isPackaged ? UPDATE_FEED : localFeed(env.VAZUZEVU_UPDATE_FEED),
    apiOrigin: api,
    // Safe in an installed copy, too, because an image is only shown if its hash is right.
    imageApi: environment.VAZUZEVU_API_URL || `${api}/api`,
    headless: env.VAZUZEVU_HEADLESS === "1",
    debugPort: env.VAZUZEVU_DEBUG_PORT ? Number(env.VAZUZEVU_DEBUG_PORT) : undefined,
  };
}

export type RunSettings = ReturnType<typeof runSettings>;

/**
 * Returns the command that starts the application again: the AppImage, the Windows launcher (which also shows why a
 * start failed), or Node.js with the script.
 */
function startedBy(folder: string, { APPDIR, APPIMAGE, VAZUZEVU_MISSING_MB }: NodeJS.ProcessEnv) {
  const launcher = join(folder, "Vazuzevu.exe");
  if (process.platform === "win32" && existsSync(launcher)) {
    return { startCommand: [launcher], isWatched: true, installFolder: folder };
  }
  // These variables may come from another AppImage, such as an editor with a terminal.
  if (APPIMAGE && APPDIR && resolve(APPDIR) === resolve(folder)) {
    // The AppImage sets the last one if it holds a newer version, which has no room to unpack itself.
    return { startCommand: [APPIMAGE], appImage: APPIMAGE, missingMB: Number(VAZUZEVU_MISSING_MB ?? 0) };
  }
  return { startCommand: process.argv.slice(0, 2) };
}

/** The update feed in a run from the sources: none, or a local server to try updates with. */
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
