import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { DEVELOPMENT_SERVER, PAGE_ORIGIN } from "#common/settings.ts";
import type { Application } from "./application.ts";
import { shortcuts } from "./shortcuts.ts";
import type { StartupTiming } from "./startup-timing.ts";
import { isInAppNavigation, isSafeExternalUrl } from "./url-safety.ts";
import { createDebouncedSave, load, MIN_HEIGHT, MIN_WIDTH } from "./window-state.ts";

const MAX_LOGGED_URL = 200;

/** Opens the window at its last position. */
export async function createWindow(app: Application, timing: StartupTiming) {
  const { shell, log, mode, userData, headless } = app;
  const window = await shell.createWindow({
    url: startPage(app),
    minWidth: MIN_WIDTH,
    minHeight: MIN_HEIGHT,
    place(workAreas) {
      const { isMaximized, ...bounds } = load(userData, workAreas);
      return { ...bounds, maximized: isMaximized };
    },
    allowNavigation: (url) => isInAppNavigation(url, mode),
    ...shortcuts(app),
  });

  window.on("first-paint", () => {
    timing.mark("shown");
    timing.reportStartup();
  });
  window.on("loaded", () => timing.mark("loaded"));
  window.on("page-crashed", () => log.error("[main] the page crashed and is loaded again"));

  if (!headless) {
    const saveState = createDebouncedSave(userData, () => window);
    window.on("resize", saveState);
    window.on("move", saveState);
    window.on("closing", saveState.flush);
  }

  const openOutside = (rule: string) => (url: string) => {
    if (isSafeExternalUrl(url)) void shell.services.openExternal(url);
    else log.warn(`[${rule}] refused:`, url.slice(0, MAX_LOGGED_URL));
  };
  window.on("new-window", openOutside("window-open"));
  window.on("navigation-refused", openOutside("will-navigate"));
  return window;
}

function startPage({ mode, folder }: Application) {
  if (mode === "development") return `${DEVELOPMENT_SERVER}/`;
  if (mode === "legacy") return pathToFileURL(join(folder, "src", "index.html")).href;
  return `${PAGE_ORIGIN}/`;
}
