import { cp, mkdir, readdir, readFile, rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Platform } from "./contents.ts";

/** Licences of libraries that are linked into the launchers, from Debian's packages. */
const LAUNCHER = {
  linux: {
    glibc: "/usr/share/doc/libc6-dev/copyright",
    zstd: "/usr/share/doc/libzstd-dev/copyright",
    // The C library's licence requires the launcher's source, so that users can link it with another version.
    "launcher-source": "packaging/linux/runtime.c",
  },
  win32: { "mingw-w64": "/usr/share/doc/mingw-w64-x86-64-dev/copyright" },
};

/** Packages without a licence text, each with another package that has the same licence. */
const SAME_LICENCE: Record<string, string> = { "drizzle-orm": "typescript" };

/** Collects the licences of everything that isn't in the application's `node_modules`. */
export async function gatherLicences(
  application: string,
  platform: Platform,
  builtIn: string[],
  nodeLicence: string,
) {
  const folder = join(application, "licences");
  await mkdir(folder);
  await rename(join(application, "renderer/out/licences.md"), join(folder, "pages.md"));
  await writeFile(join(folder, "main-process.md"), (await Promise.all(builtIn.map(licenceOf))).join("\n"));
  const others = { ...LAUNCHER[platform], node: nodeLicence };
  for (const [name, text] of Object.entries(others)) await cp(text, join(folder, `${name}.txt`));
}

async function licenceOf(name: string) {
  const { version, license } = JSON.parse(await readFile(join("node_modules", name, "package.json"), "utf8"));
  const source = join("node_modules", SAME_LICENCE[name] ?? name);
  const file = (await readdir(source)).find((entry) => /^licen[cs]e/i.test(entry));
  if (!file) throw new Error(`The package ${name} has no licence text: name one in packaging/licences.ts.`);
  return `## ${name} ${version} (${license})\n\n${await readFile(join(source, file), "utf8")}\n`;
}
