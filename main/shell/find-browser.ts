import { existsSync, realpathSync } from "node:fs";
import { delimiter, join } from "node:path";
import linuxNames from "./browser-names.json" with { type: "json" };

const MACOS = ["Google Chrome", "Chromium", "Microsoft Edge", "Brave Browser"];

const WINDOWS = [
  "Google\\Chrome\\Application\\chrome.exe",
  "Microsoft\\Edge\\Application\\msedge.exe",
  "BraveSoftware\\Brave-Browser\\Application\\brave.exe",
  "Chromium\\Application\\chrome.exe",
];

/**
 * Yields the paths of the installed browsers; if `VAZUZEVU_BROWSER` is set, only that. `first` comes before the others,
 * wherever it is: the `PATH` can differ between the desktop's menu and a terminal. It also comes if it isn't there, as an
 * update may be replacing it.
 */
export function* findBrowsers(first: string | null) {
  const { env, platform } = process;
  const wanted = env.VAZUZEVU_BROWSER ? [env.VAZUZEVU_BROWSER] : [first ?? "", ...places(env, platform)];
  const seen = new Set<string>();
  for (const place of wanted) {
    const isThere = existsSync(place);
    if (!isThere && place !== first) continue;
    // Several names can lead to the same browser.
    const file = isThere ? realpathSync(place) : place;
    if (!seen.has(file)) yield place;
    seen.add(file);
  }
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

/** By a part of the path. Edge is last, as the student's own folder may be called "Knowledge". */
const NAMES = { google: "Google Chrome", brave: "Brave", chromium: "Chromium", edge: "Microsoft Edge" };

/** The browser's name for students. */
export function nameOf(executable: string) {
  const [, name] = Object.entries(NAMES).find(([part]) => executable.toLowerCase().includes(part)) ?? [];
  return name ?? `The browser at ${executable}`;
}
