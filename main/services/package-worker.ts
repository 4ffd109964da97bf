import { on } from "node:events";
import { type MessagePort, parentPort, workerData } from "node:worker_threads";
import { sentenceOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import { CONTENT_LISTS, isContentList } from "#common/package-format.ts";
import type { ContentRow, PackagePayload } from "#common/records.ts";
import { prepareContent } from "../db/content/prepared-content.ts";
import { openPackage } from "./package-crypto.ts";

/*
 * Reads one package on a thread of its own. The main thread only writes, a few rows at a time, as the
 * window's questions wait meanwhile; after each message it says "ack".
 */

const MAX_ROWS = 1000;
/** Some questions carry their images within them. */
const MAX_CHARACTERS = 1_000_000;

export interface InstallerWorkerStart {
  filePath: string;
  packageKey: string;
  slug: string;
  databasePath: string;
}

export type InstallerWorkerMessage =
  | { type: "begin"; formatVersion: number; total: number; keys: string[] }
  /** The text of a `PreparedContent`: parsed in half the time that copying it takes. */
  | { type: "part"; index: number; part: string; isLast: boolean }
  | { type: "done" }
  | { type: "error"; error: string };

const port = parentPort as MessagePort;
const { filePath, packageKey, slug, databasePath } = workerData as InstallerWorkerStart;

const answers = on(port, "message");
try {
  let sent = 0;
  for (const message of messages()) {
    port.postMessage(message);
    // One message is on its way while another is written, so that neither thread waits for the other.
    if (++sent > 1) await answers.next();
  }
  port.postMessage({ type: "done" });
  await answers.next();
  await answers.next();
  await settleWrites();
} catch (failure) {
  port.postMessage({
    type: "error",
    error: sentenceOf(failure, "The package is damaged. Please download it again."),
  });
}
answers.return?.();

/** Moves what the install wrote from the database's log into its file, for which the main thread did not wait. */
async function settleWrites() {
  const { default: Database } = await import("better-sqlite3");
  const bank = new Database(databasePath, { fileMustExist: true });
  // The other kinds lock the bank, and the next subject's install may have begun to write.
  bank.pragma("wal_checkpoint(PASSIVE)");
  bank.close();
}

function* messages(): Generator<InstallerWorkerMessage> {
  const { formatVersion, keys, chunkCount, chunks } = openPackage(filePath, packageKey);
  // An install ends by removing what the package does not hold, so one that holds nothing may not begin.
  if (!keys.some(isContentList) && !hasRows(chunks())) throw new Error("The package holds no content.");
  yield { type: "begin", formatVersion, total: chunkCount, keys };

  let index = 0;
  let unnamed = 0;
  for (const chunk of chunks()) {
    for (const [list, rows] of Object.entries(chunk)) {
      // Made from its place in the package, so that the next install finds the row again.
      for (const row of recordsIn(rows)) row.id ||= `${slug}-${list}-pkg-${unnamed++}`;
    }
    const slices = slicesOf(chunk);
    for (const [at, slice] of slices.entries()) {
      const part = JSON.stringify(prepareContent(slug, slice));
      yield { type: "part", index, part, isLast: at === slices.length - 1 };
    }
    index++;
  }
}

function hasRows(chunks: Iterable<PackagePayload>) {
  for (const chunk of chunks)
    if (CONTENT_LISTS.some((list) => recordsIn(chunk[list]).length > 0)) return true;
  return false;
}

function slicesOf(chunk: PackagePayload) {
  let slice: PackagePayload = {};
  const slices = [slice];
  let rowCount = 0;
  let characters = 0;
  for (const list of CONTENT_LISTS) {
    for (const row of recordsIn(chunk[list])) {
      if (rowCount === MAX_ROWS || characters > MAX_CHARACTERS) {
        slice = {};
        slices.push(slice);
        rowCount = characters = 0;
      }
      slice[list] ??= [];
      slice[list].push(row);
      rowCount++;
      for (const value of Object.values(row)) if (typeof value === "string") characters += value.length;
    }
  }
  return slices;
}

function recordsIn(rows: unknown): ContentRow[] {
  return Array.isArray(rows) ? rows.filter(isRecord) : [];
}
