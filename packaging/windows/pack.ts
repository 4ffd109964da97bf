import { readFile } from "node:fs/promises";
import { join, resolve } from "node:path";
import { run } from "../run.ts";
import { sign } from "./sign.ts";

export const ENDING = "-setup.exe";
export const PLATFORM = "win32";

const SOURCES = "packaging/windows";

/** Creates the installer, and the launcher in it, which starts the application without a console window. */
export async function pack(application: string, file: string) {
  const { version } = JSON.parse(await readFile(join(application, "package.json"), "utf8"));
  const numbers = `${version.split("-")[0]}.0`;
  const resources = join(application, "../launcher.o");
  const defined = [`-DNUMBERS=${numbers.replaceAll(".", ",")}`, `-DVERSION=${version}`];
  await run("x86_64-w64-mingw32-windres", [...defined, `${SOURCES}/launcher.rc`, resources]);
  const kind = ["-Os", "-s", "-municode", "-mwindows", "-Wall", "-Wl,--no-insert-timestamp"];
  const libraries = ["-lole32", "-luuid", "-lshell32"];
  const launcher = join(application, "Vazuzevu.exe");
  await run("x86_64-w64-mingw32-gcc", [
    ...kind,
    "-o",
    launcher,
    `${SOURCES}/launcher.c`,
    resources,
    ...libraries,
  ]);
  await sign(launcher);
  const values = {
    OUT: resolve(file),
    APPLICATION: resolve(application),
    VERSION: version,
    NUMBERS: numbers,
    SIGN: `"${process.execPath}" "${resolve(SOURCES, "sign.ts")}"`,
  };
  const definitions = Object.entries(values).map(([name, value]) => `-D${name}=${value}`);
  await run("makensis", ["-V2", ...definitions, `${SOURCES}/installer.nsi`]);
  await sign(file);
}
