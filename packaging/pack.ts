/**
 * Makes what students install, and the feeds that tell of it, in dist/packages:
 *   npm run pack
 *   npm run pack -- --trial     with a server of its own, for trying it before there is one
 *   npm run pack -- --linux     only this one; or --windows
 */
import { existsSync } from "node:fs";
import { mkdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { delimiter, join } from "node:path";
import { parseArgs } from "node:util";
import { hashFile } from "../main/download-file.ts";
import { feedAddress } from "../main/shell/updates/feed.ts";
import { assemble, type Platform } from "./contents.ts";
import { packForLinux } from "./linux/pack.ts";
import { run } from "./run.ts";
import { packForWindows } from "./windows/pack.ts";

const OUT = "dist/packages";

interface Package {
  platform: Platform;
  file: string;
  pack(application: string, file: string, version: string): Promise<void>;
  /** Programs and files that it takes, and the packages of Debian that bring them. */
  tools: Record<string, string>;
}

const PACKAGES: Record<"linux" | "windows", Package> = {
  linux: {
    platform: "linux",
    file: "Vazuzevu.AppImage",
    pack: packForLinux,
    tools: { gcc: "gcc", strip: "binutils", zstd: "zstd", "/usr/include/zstd.h": "libzstd-dev" },
  },
  windows: {
    platform: "win32",
    file: "Vazuzevu-setup.exe",
    pack: packForWindows,
    tools: { makensis: "nsis", "x86_64-w64-mingw32-gcc": "gcc-mingw-w64-x86-64" },
  },
};

const flag = { type: "boolean", default: false } as const;
const { values: wanted } = parseArgs({ options: { trial: flag, linux: flag, windows: flag } });
const isAll = wanted.linux === wanted.windows;
const packages = (["linux", "windows"] as const)
  .filter((name) => isAll || wanted[name])
  .map((name) => PACKAGES[name]);

const missing = packages.flatMap(({ tools }) =>
  Object.keys(tools)
    .filter((tool) => !isThere(tool))
    .map((tool) => tools[tool]),
);
if (missing.length > 0) {
  console.error(`Some tools are missing. On Debian and Ubuntu: apt-get install ${missing.join(" ")}`);
  process.exit(1);
}

await run(process.execPath, ["scripts/build.mjs"]);
await rm(OUT, { recursive: true, force: true });
await mkdir(OUT, { recursive: true });
const { version } = JSON.parse(await readFile("package.json", "utf8"));
// Both install packages, into one cache.
const applications: string[] = [];
for (const { platform } of packages) applications.push(await assemble(platform, wanted.trial));
await Promise.all(packages.map((each, at) => make(each, applications[at] as string)));

async function make({ platform, file, pack }: Package, application: string) {
  const path = join(OUT, file);
  await pack(application, path, version);
  const { size } = await stat(path);
  const feed = { version, file, size, sha512: await hashFile(path, "sha512") };
  const lines = Object.entries(feed).map(([name, value]) => `${name}: ${value}\n`);
  await writeFile(feedAddress(OUT, platform), lines.join(""));
  console.log(`${path}: ${(size / 1e6).toFixed(1)} MB`);
}

function isThere(tool: string) {
  return ["", ...(process.env.PATH ?? "").split(delimiter)].some((folder) => existsSync(join(folder, tool)));
}
