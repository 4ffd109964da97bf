import { createHash } from "node:crypto";
import {
  closeSync,
  existsSync,
  fdatasync,
  mkdirSync,
  openSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeSync,
} from "node:fs";
import { join } from "node:path";
import type { TestCopy } from "#common/records.ts";
import { groups } from "../contract.ts";
import { type Application, type Log, serve } from "./application.ts";

/**
 * Keeps the running test on disk with every answer, because a power cut in the middle of a test is an
 * ordinary evening and the browser writes what pages store a second later, to a file that may never reach the disk.
 * The test before it is kept too: its result may still be on that way when the next one begins.
 */
export function createTestCopies(folder: string, log: Pick<Log, "warn">) {
  const files = ["running-test-1.jsonl", "running-test-2.jsonl"]
    .map((name) => join(folder, name))
    .sort((a, b) => writtenAt(a) - writtenAt(b)) as [older: string, newer: string];
  let file: number | null = null;

  function write(line: string) {
    if (file === null) return;
    writeSync(file, `${line}\n`);
    // The line outlives this process now, and the computer's power as soon as the disk has it.
    fdatasync(file, () => {});
  }

  function forget() {
    if (file !== null) closeSync(file);
    file = null;
    for (const copy of files) rmSync(copy, { force: true });
  }

  /** A copy that has fallen behind would bring old answers back, so it is better to have none. */
  function orNone(run: () => void) {
    try {
      run();
    } catch (cause) {
      log.warn("[running-test] no copy of this test:", cause);
      forget();
    }
  }

  return {
    begin: (session: string) =>
      orNone(() => {
        const before = file;
        files.reverse();
        file = openSync(files[1], "w");
        if (before !== null) closeSync(before);
        // Older than anything, as old computers begin each day with a clock that is years behind.
        if (existsSync(files[0])) utimesSync(files[0], 0, 0);
        write(session);
      }),
    note: (progress: string) => orNone(() => write(progress)),
    /** The older one first. */
    leftBehind: () => files.flatMap(read),
    forget,
    close() {
      if (file !== null) closeSync(file);
      file = null;
    },
  };
}

/** Answers a function that says whose test it is from now on; the others' copies stay for them. */
export function registerRunningTest({ shell, userData, log }: Application) {
  let owner = "";
  let copies = createTestCopies(userData, log);
  serve(shell, groups.runningTest.begin, (session) => copies.begin(String(session)));
  serve(shell, groups.runningTest.note, (progress) => copies.note(String(progress)));
  serve(shell, groups.runningTest.leftBehind, () => copies.leftBehind());
  serve(shell, groups.runningTest.forget, () => copies.forget());

  return (student: string) => {
    if (student === owner) return;
    owner = student;
    copies.close();
    copies = createTestCopies(folderOf(userData, student), log);
  };
}

/** Nobody's lie where all did before students had records of their own. */
function folderOf(userData: string, student: string) {
  if (student === "") return userData;
  const folder = join(
    userData,
    "running-tests",
    createHash("sha256").update(student).digest("hex").slice(0, 16),
  );
  mkdirSync(folder, { recursive: true });
  return folder;
}

function read(file: string): TestCopy[] {
  try {
    // What follows the last line's end was cut off while it was written.
    const lines = readFileSync(file, "utf8").split("\n").slice(0, -1);
    const [session] = lines;
    return session ? [{ session, progress: lines.length > 1 ? (lines.at(-1) as string) : null }] : [];
  } catch {
    return [];
  }
}

const writtenAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
