// Runs a TypeScript script of this project: node scripts/run.mjs scripts/content/build.ts
import { rmSync } from "node:fs";
import { basename, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "esbuild";

const [source, ...args] = process.argv.slice(2);
const outfile = resolve(`dist/scripts/${basename(source, ".ts")}-${process.pid}.mjs`);
await build({
  entryPoints: [source],
  outfile,
  bundle: true,
  platform: "node",
  format: "esm",
  target: "node20",
  packages: "external",
  logLevel: "warning",
});
process.argv = [process.argv[0], source, ...args];
try {
  await import(pathToFileURL(outfile).href);
} finally {
  rmSync(outfile);
}
