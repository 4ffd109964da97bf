// Signs programs for Windows. Also runs as a script, because only makensis can have the uninstaller signed, while it
// builds the installer.
import { join, resolve } from "node:path";
import { run } from "../run.ts";

const PROJECT = join(import.meta.dirname, "../..");

/** Runs the command in VAZUZEVU_SIGN with the file's path as last argument. Does nothing without such a command. */
export async function sign(file: string) {
  const command = process.env.VAZUZEVU_SIGN;
  if (command) await run("sh", ["-c", `${command} "$0"`, resolve(file)], PROJECT);
}

// Some versions of makensis add a slash to the path, which `resolve` removes.
if (import.meta.main) await sign(resolve(process.argv[2] ?? ""));
