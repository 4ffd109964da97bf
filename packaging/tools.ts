import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { promisify } from "node:util";

/** Runs a tool; when it fails, so does this, with what the tool had to say. */
export const run = (command: string, args: string[], cwd = ".") =>
  promisify(execFile)(command, args, { cwd, maxBuffer: 2 ** 26 }).catch(({ stdout, stderr, message }) => {
    throw new Error(stdout + stderr || message);
  });

/** Programs and files that a package is made with, and the packages of Debian that bring them. */
export type Tools = Record<string, string>;

/** What would have to be installed first. */
export const missingOf = (tools: Tools) =>
  Object.entries(tools)
    .filter(([tool]) => !isThere(tool))
    .map(([, bringer]) => bringer);

function isThere(tool: string) {
  return ["", ...(process.env.PATH ?? "").split(delimiter)].some((folder) => existsSync(join(folder, tool)));
}
