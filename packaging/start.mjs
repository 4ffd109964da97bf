/**
 * Creates the packages for students:
 *   npm run pack                a release, in dist/release
 *   npm run pack -- --trial     in dist/trial, with the local API, for trials without a real server
 *   npm run pack -- --linux     only the package for Linux; or --windows
 *
 * Runs on the Node.js 20 of a fresh clone, so that missing tools are reported before the long installation.
 */
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { missingTools } from "./tools.mjs";

const options = process.argv.slice(2);
const chosen = ["linux", "windows"].filter((system) => options.includes(`--${system}`));
const missing = missingTools(chosen.length > 0 ? chosen : undefined);
if (missing.length > 0) {
  console.error(`Some tools are missing. On Debian and Ubuntu: apt-get install ${missing.join(" ")}`);
  process.exit(1);
}

await import("../scripts/setup.mjs");
const packaged = "node_modules/.bin/node";
const node = existsSync(packaged) ? packaged : process.execPath;
process.exitCode = spawnSync(node, ["packaging/pack.ts", ...options], { stdio: "inherit" }).status ?? 1;
