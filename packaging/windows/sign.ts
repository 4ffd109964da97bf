// Also a program of its own: the uninstaller exists only while the installer is being made, which calls this for it.
import { resolve } from "node:path";
import { run } from "../run.ts";

/** Has the command in VAZUZEVU_SIGN sign a program: it gets the file's path as its last argument. */
export async function sign(file: string) {
  const command = process.env.VAZUZEVU_SIGN;
  if (command) await run("sh", ["-c", `${command} "$0"`, file]);
}

// Some versions of the installer's maker put a slash after the path, which `resolve` takes away.
if (import.meta.main) await sign(resolve(process.argv[2] ?? ""));
