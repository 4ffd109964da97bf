/**
 * Makes what students install, and the feeds that tell of it, in dist/packages:
 *   npm run pack
 *   npm run pack -- --trial     with a server of its own, for trying it before there is one
 *   npm run pack -- --linux     only this one; or --windows
 */
import { mkdir, readFile, rm } from "node:fs/promises";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { assemble } from "./contents.ts";
import { writeFeed } from "./feed.ts";
import * as linux from "./linux/pack.ts";
import { missingOf, run } from "./tools.ts";
import * as windows from "./windows/pack.ts";

const OUT = "dist/packages";

const flag = { type: "boolean", default: false } as const;
const { values: wanted } = parseArgs({ options: { trial: flag, linux: flag, windows: flag } });
const isAll = wanted.linux === wanted.windows;
const kinds = [...(isAll || wanted.linux ? [linux] : []), ...(isAll || wanted.windows ? [windows] : [])];

const missing = kinds.flatMap(({ TOOLS }) => missingOf(TOOLS));
if (missing.length > 0) {
  console.error(`Some tools are missing. On Debian and Ubuntu: apt-get install ${missing.join(" ")}`);
  process.exit(1);
}

await run(process.execPath, ["scripts/build.mjs"]);
await rm(OUT, { recursive: true, force: true });
await mkdir(OUT, { recursive: true });
const { version } = JSON.parse(await readFile("package.json", "utf8"));
const applications: string[] = [];
// One after the other, as they share what they install.
for (const { PLATFORM } of kinds) applications.push(await assemble(PLATFORM, wanted.trial));
await Promise.all(kinds.map((kind, at) => make(kind, applications[at] as string)));

async function make({ FILE, PLATFORM, pack }: typeof linux | typeof windows, application: string) {
  const path = join(OUT, FILE);
  await pack(application, path);
  const size = await writeFeed(path, PLATFORM, version);
  console.log(`${path}: ${(size / 1e6).toFixed(1)} MB`);
}
