/** Creates the packages. `npm run pack` runs this through `start.mjs`, which describes the options. */
import { copyFile, mkdir, readFile, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { assemble } from "./contents.ts";
import { writeFeed } from "./feed.ts";
import * as linux from "./linux/pack.ts";
import { run } from "./run.ts";
import * as windows from "./windows/pack.ts";

const flag = { type: "boolean", default: false } as const;
const { values: wanted } = parseArgs({ options: { trial: flag, linux: flag, windows: flag } });
/** Trials have a folder of their own, because packing begins with an empty one. */
const OUT = wanted.trial ? "dist/trial" : "dist/release";
/** Files for the download host, from which installed copies update. */
const UPDATES = join(OUT, "updates");
const isAll = wanted.linux === wanted.windows;
const kinds = [...(isAll || wanted.linux ? [linux] : []), ...(isAll || wanted.windows ? [windows] : [])];

await run(process.execPath, ["scripts/build.mjs"]);
await rm(OUT, { recursive: true, force: true });
await mkdir(wanted.trial ? OUT : UPDATES, { recursive: true });
const { productName, version } = JSON.parse(await readFile("package.json", "utf8"));
const applications: string[] = [];
// One after the other, because they use the same folders.
for (const { PLATFORM } of kinds) applications.push(await assemble(PLATFORM, wanted.trial));
await Promise.all(kinds.map((kind, at) => make(kind, applications[at] as string)));

async function make({ ENDING, PLATFORM, pack }: typeof linux | typeof windows, application: string) {
  const path = join(OUT, `${productName}${wanted.trial ? "-trial" : ""}${ENDING}`);
  await pack(application, path);
  console.log(`${path}: ${((await stat(path)).size / 1e6).toFixed(1)} MB`);
  // A trial gets no feed: installed copies would update to it.
  if (wanted.trial) return;
  const update = join(UPDATES, `${productName}-${version}${ENDING}`);
  await copyFile(path, update);
  await writeFeed(update, PLATFORM, version);
}
