import { spawn } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import { median } from "#tests/measure.ts";
import { createShell } from "../../main/shell/shell.ts";

/* Measures the time from the process's start to the first paint, compared with an empty page. */

const ROUNDS = 11;
const RATIO_AT_MOST = 1.5;

if (process.argv[2] === "empty-page") await showEmptyPage(process.argv[3] ?? "");
else await compare();

async function compare() {
  const folder = mkdtempSync(join(tmpdir(), "bench-"));
  const bare = () => paintedAfterMs([fileURLToPath(import.meta.url), "empty-page", join(folder, "bare")]);
  const application = () => paintedAfterMs(["dist/main.js"], join(folder, "application"));
  // The very first start is slower, as it creates the question bank and the browser's profile.
  await bare();
  await application();

  const bareMs: number[] = [];
  const applicationMs: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    bareMs.push(await bare());
    applicationMs.push(await application());
  }
  rmSync(folder, { recursive: true, force: true, maxRetries: 3 });

  const ratio = median(applicationMs) / median(bareMs);
  console.log(`First paint: ${ratio.toFixed(2)} × an empty page (at most ${RATIO_AT_MOST})`);
  process.exitCode = ratio > RATIO_AT_MOST ? 1 : 0;
}

/** Starts a process that reports its own time to the first paint. */
async function paintedAfterMs(command: string[], userData = "") {
  const env = { ...process.env, VAZUZEVU_HEADLESS: "1", VAZUZEVU_USER_DATA: userData };
  const started = spawn(process.execPath, command, { env, stdio: ["ignore", "pipe", "inherit"] });
  const ended = new Promise((resolve) => started.once("exit", resolve));
  for await (const line of createInterface(started.stdout)) {
    const [, ms] = line.match(/\bshown=(\d+)ms/) ?? [];
    if (!ms) continue;
    started.kill();
    await ended;
    return Number(ms);
  }
  throw new Error(`${command.join(" ")} has shown nothing.`);
}

async function showEmptyPage(userData: string) {
  const shell = createShell({
    userData,
    appId: "bench",
    appName: "Bench",
    icon: "",
    bridgeScript: readFileSync("dist/bridge.js", "utf8"),
    serve: async () => ({ type: "text/html", body: Buffer.from("<body style='background: #f4f6fb'>&nbsp;") }),
    responseHeaders: (_url, headers) => headers,
    apiOrigins: [],
    headless: true,
  });
  process.on("SIGTERM", () => shell.quit().then(() => process.exit()));
  await shell.start();
  const window = await shell.createWindow({
    url: "app://renderer/",
    minWidth: 960,
    minHeight: 640,
    place: () => ({}),
    allowNavigation: () => true,
    onKey: () => {},
    ownKeys: [],
  });
  window.on("first-paint", () => console.log(`shown=${Math.round(performance.now())}ms`));
}
