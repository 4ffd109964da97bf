import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout as wait } from "node:timers/promises";
import { pathToFileURL } from "node:url";
import { chromium, type Page } from "@playwright/test";
import { PAGE_HOST, toBrowserUrl } from "../../main/shell/addresses.ts";

const START_LIMIT_MS = 30_000;
const END_LIMIT_MS = 5000;

export interface RunningApp {
  page: Page;
  /** The local API that belongs to this application alone: `http://127.0.0.1:…/api`. */
  api: string;
  userData: string;
  /** Loads the page at a route, as a reload would; a legacy page at its place below `src`, without ".html". */
  open(route: string): Promise<void>;
  /** Quits the application and starts it again with the same user-data folder. */
  restart(meanwhile?: () => void): Promise<void>;
  /** Closes the window and returns the application's exit code. */
  close(): Promise<number | null>;
  /** Like `restart`, but kills all processes first, as a power cut would. */
  restartAfterKill(): Promise<void>;
  /** Starts it once more while it runs, as a double click or a link does. */
  startSecond(...args: string[]): Promise<Ending>;
  /** Stops the local API. */
  disconnect(): Promise<void>;
  end(): Promise<void>;
}

export interface Ending {
  code: number | null;
  complaint: string;
}

/** Starts the built application on a user-data folder of its own, with a local API of its own. */
export async function startApp(env: NodeJS.ProcessEnv = {}): Promise<RunningApp> {
  const userData = await mkdtemp(join(tmpdir(), "vazuzevu-"));
  const environment = environmentOf(userData, env);
  const isLegacy = env.VAZUZEVU_RENDERER === "legacy";
  const pages = isLegacy ? toBrowserUrl(pathToFileURL(resolve("src")).href) : PAGE_HOST;
  const server = start("dist/local-api.js", { ...environment, VAZUZEVU_LOCAL_API_PORT: "0" });
  const api = await lineOf(server, /http:\/\/127\.0\.0\.1:\d+\/api/);
  environment.VAZUZEVU_LOCAL_API_PORT = new URL(api).port;

  const launch = async () => {
    // Removes the port of an earlier start.
    await rm(portFile(userData), { force: true });
    const app = start("dist/main.js", { ...environment, VAZUZEVU_DEBUG_PORT: "0" });
    app.stdout?.resume();
    const page = await windowOf(userData, app, pages);
    // The legacy splash page navigates by itself, which would interrupt a test.
    if (isLegacy) await page.waitForURL((url) => !url.pathname.endsWith("/index.html"));
    return { app, page };
  };
  const stopApp = async () => {
    await stop(running.app);
    await nothingLeftOf(userData);
  };

  let running = await launch();
  if (!isLegacy) await waitForFlags(running.page);
  return {
    get page() {
      return running.page;
    },
    api,
    userData,
    async open(route) {
      const [path, query] = route.split("?");
      if (isLegacy) return void (await running.page.goto(`${pages}${path}.html?${query ?? ""}`));
      await running.page.goto(pages + route);
      // The page works once its splash screen has gone.
      await running.page.locator("#boot-splash").waitFor({ state: "hidden" });
    },
    async restart(meanwhile) {
      await stopApp();
      meanwhile?.();
      running = await launch();
    },
    async close() {
      const ended = once(running.app, "exit");
      await running.page.close();
      const [code] = await ended;
      return code;
    },
    async restartAfterKill() {
      const ended = once(running.app, "exit");
      // Killed all at once, because a browser that outlived the main process would still write its data.
      const ids = (await processesWith(userData)).map(({ id }) => id);
      for (const id of [...ids, running.app.pid]) kill(Number(id));
      await ended;
      await nothingLeftOf(userData);
      running = await launch();
    },
    startSecond: (...args) => endingOf(start("dist/main.js", environment, args)),
    disconnect: () => stop(server),
    async end() {
      await Promise.all([stopApp(), stop(server)]);
      await rm(userData, { recursive: true, force: true, maxRetries: 3 });
    },
  };
}

/** Waits until a new computer has got its feature flags, which reload the page unless the start took too long. */
export const waitForFlags = (page: Page) =>
  page.waitForFunction(() => {
    const [start] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    const isSettled = start?.type === "reload" || performance.now() > 11_000;
    return isSettled && "vazuzevu_feature_flags" in localStorage;
  });

/** The page of an application that was started with a debugging port. */
export async function windowOf(userData: string, app?: ChildProcess, pages = PAGE_HOST) {
  const browser = await chromium.connectOverCDP(await debugAddress(userData, app));
  const [context] = browser.contexts();
  const page = context?.pages()[0] ?? (await context?.waitForEvent("page"));
  if (!page) throw new Error("The application has no window.");
  await page.waitForURL(`${pages}/**`);
  return page;
}

/** Environment with separate folders, so that tests don't touch the developer's own data or desktop settings. */
export const environmentOf = (userData: string, env: NodeJS.ProcessEnv = {}): NodeJS.ProcessEnv => ({
  ...process.env,
  XDG_CONFIG_HOME: join(userData, "desktop"),
  XDG_DATA_HOME: join(userData, "desktop"),
  VAZUZEVU_USER_DATA: userData,
  VAZUZEVU_HEADLESS: "1",
  ...env,
});

export function start(script: string, env: NodeJS.ProcessEnv, args: string[] = []) {
  const started = spawn(process.execPath, [script, ...args], { env, stdio: ["ignore", "pipe", "pipe"] });
  started.stderr.on("data", (words: Buffer) => process.stderr.write(words));
  return started;
}

/** Waits for a process to end, and returns its exit code and output. */
export async function endingOf(started: ReturnType<typeof start>): Promise<Ending> {
  started.stdout.resume();
  const [complaint, [code]] = await Promise.all([text(started.stderr), once(started, "exit")]);
  return { code, complaint };
}

/** Waits for the browser to end after the application, and fails when anything of theirs stays behind. */
export async function nothingLeftOf(userData: string) {
  let left: string[] = [];
  for (const startedAt = Date.now(); Date.now() - startedAt < END_LIMIT_MS; await wait(20)) {
    left = (await processesWith(userData)).map(({ command }) => command);
    if (left.length === 0) return;
  }
  throw new Error(`Still running:\n${left.join("\n")}`);
}

async function processesWith(word: string) {
  const ids = (await readdir("/proc").catch(() => [])).filter((name) => /^\d+$/.test(name));
  const processes = await Promise.all(
    ids.map(async (id) => {
      const command = await readFile(`/proc/${id}/cmdline`, "utf8").catch(() => "");
      return { id, command: command.replaceAll("\0", " ") };
    }),
  );
  return processes.filter(({ command }) => command.includes(word));
}

function kill(id: number) {
  try {
    process.kill(id, "SIGKILL");
  } catch {
    // The process has ended already.
  }
}

async function stop(child: ChildProcess) {
  if (child.exitCode !== null || child.signalCode !== null) return;
  child.kill("SIGTERM");
  await once(child, "exit");
}

async function lineOf(child: ChildProcess, pattern: RegExp) {
  for await (const words of child.stdout ?? []) {
    const [found] = String(words).match(pattern) ?? [];
    if (found) return found;
  }
  throw new Error("The local API did not start.");
}

const portFile = (userData: string) => join(userData, "browser/DevToolsActivePort");

/** The browser writes the port and path of its debugging address when it is ready. */
export async function debugAddress(userData: string, app?: ChildProcess) {
  for (const startedAt = Date.now(); Date.now() - startedAt < START_LIMIT_MS; await wait(20)) {
    const [port, path] = (await readFile(portFile(userData), "utf8").catch(() => "")).split("\n");
    if (port && path) return `ws://127.0.0.1:${port}${path}`;
    if (app && app.exitCode !== null) break;
  }
  throw new Error("The application did not start.");
}
