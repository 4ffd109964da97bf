import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import linuxNames from "./browser-names.json" with { type: "json" };

const MACOS = ["Google Chrome", "Chromium", "Microsoft Edge", "Brave Browser"];

const WINDOWS = [
  "Google\\Chrome\\Application\\chrome.exe",
  "Microsoft\\Edge\\Application\\msedge.exe",
  "BraveSoftware\\Brave-Browser\\Application\\brave.exe",
  "Chromium\\Application\\chrome.exe",
];

/** Returns the path of the browser: the one in `VAZUZEVU_BROWSER`, or the first that is installed. */
export function findBrowser() {
  const { env, platform } = process;
  if (env.VAZUZEVU_BROWSER) return existsSync(env.VAZUZEVU_BROWSER) ? env.VAZUZEVU_BROWSER : undefined;
  return places(env, platform).find((place) => existsSync(place));
}

function places(env: NodeJS.ProcessEnv, platform: NodeJS.Platform) {
  if (platform === "win32") {
    const folders = [env.ProgramFiles, env["ProgramFiles(x86)"], env.LOCALAPPDATA].filter(
      (folder) => !!folder,
    );
    return WINDOWS.flatMap((file) => folders.map((folder) => `${folder}\\${file}`));
  }
  if (platform === "darwin") return MACOS.map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);
  const folders = (env.PATH ?? "").split(delimiter).filter((folder) => folder);
  return linuxNames.flatMap((name) => folders.map((folder) => join(folder, name)));
}
