import { execFile } from "node:child_process";
import { promisify } from "node:util";

/** Runs a tool. Rejects with its output if it fails. */
export const run = (command: string, args: string[], cwd = ".") =>
  promisify(execFile)(command, args, { cwd, maxBuffer: 2 ** 26 }).catch(({ stdout, stderr, message }) => {
    throw new Error(stdout + stderr || message);
  });
