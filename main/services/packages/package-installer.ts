import { on } from "node:events";
import { setImmediate as nextTurn } from "node:timers/promises";
import { Worker } from "node:worker_threads";
import { messageOf, sentenceOf } from "#common/failure.ts";
import { CONTENT_LISTS } from "#common/package-format.ts";
import type { PackageInstallProgress, PackageInstallResult } from "#common/records.ts";
import type { QuestionBank } from "../../db/connection.ts";
import type { PreparedContent } from "../../db/content/prepared-content.ts";
import {
  appendSubjectRows,
  finishSubjectInstall,
  getSubjectContentCounts,
  pruneSubjectToPackage,
} from "../../db/content/subject-content.ts";
import { writeWithoutWaiting } from "../../db/content/write-without-waiting.ts";
import { isDamage } from "../../db/damage.ts";
import type { Log } from "../application.ts";
import type { InstallerWorkerMessage, InstallerWorkerStart } from "./package-worker.ts";

const DAMAGED = "The package is damaged. Please download it again.";
const NOT_INSTALLED = "The subject could not be saved on this computer. Try again.";

interface PackageInstall {
  bank: QuestionBank;
  slug: string;
  /** The built script of the thread that opens the package. */
  workerPath: string;
  start: InstallerWorkerStart;
  log: Log;
  onProgress(progress: Omit<PackageInstallProgress, "slug">): void;
}

/**
 * Writes a downloaded package into the question bank. Rows are added and changed as they arrive, and
 * only a package that came to its end removes any, so a subject never has less than before.
 */
export async function installPackage(install: PackageInstall): Promise<PackageInstallResult> {
  const { slug, workerPath, start, log, onProgress } = install;
  const failed = (complaint: string, failure: unknown) => {
    // Another bank takes this one's place, and the install begins again.
    if (isDamage(failure)) throw failure;
    log.warn(`[packageInstaller] ${slug} ${complaint}: ${messageOf(failure)}`);
    return { success: false, error: sentenceOf(failure, NOT_INSTALLED) };
  };

  let worker: Worker;
  try {
    worker = new Worker(workerPath, { workerData: start });
  } catch (failure) {
    return { success: false, error: `Could not start the installer (${messageOf(failure)})` };
  }
  let exitCode = 0;
  worker.once("exit", (code) => {
    exitCode = code;
  });
  onProgress({ stage: "reading", pct: 0 });

  const write = packageWriter(install);
  try {
    for await (const [message] of on(worker, "message", { close: ["exit"] })) {
      // Often here already when the last one is written; whatever else is waiting comes first.
      await nextTurn();
      const startedAt = performance.now();
      const result = await write(message).catch((failure) => failed("write failed", failure));
      worker.postMessage(performance.now() - startedAt);
      if (result?.success === false) void worker.terminate();
      if (result) return result;
    }
  } catch (failure) {
    void worker.terminate();
    return failed("worker error", failure);
  }
  return { success: false, error: `Installer stopped unexpectedly (code ${exitCode})` };
}

/** Takes one message after the other; the last one has the install's result. */
function packageWriter({ bank, slug, log, onProgress }: PackageInstall) {
  const packageIds = new Map<string, Set<string>>(CONTENT_LISTS.map((list) => [list, new Set()]));
  let formatVersion = 3;
  let total = 1;
  let chunksDone = 0;
  let keys: string[] = [];

  return async (message: InstallerWorkerMessage): Promise<PackageInstallResult | undefined> => {
    if (message.type === "begin") {
      ({ formatVersion, keys } = message);
      total = Math.max(1, message.total);
    } else if (message.type === "part") {
      const part: PreparedContent = JSON.parse(message.part);
      for (const list of CONTENT_LISTS) {
        for (const id of part[list]?.ids ?? []) packageIds.get(list)?.add(id);
      }
      // The window waits for the longer of the two, and not for both.
      await nextTurn();
      writeWithoutWaiting(bank, () => appendSubjectRows(bank, part));
      if (message.chunksDone === chunksDone) return;
      chunksDone = message.chunksDone;
      const detail = total > 1 ? { detail: `${chunksDone} of ${total}` } : {};
      onProgress({ stage: "installing", pct: (chunksDone / total) * 100, ...detail });
    } else if (message.type === "error") {
      log.warn(`[packageInstaller] ${slug} failed: ${messageOf(message.failure)}`);
      return { success: false, error: sentenceOf(message.failure, DAMAGED) };
    } else {
      await pruneSubjectToPackage(bank, slug, keys, packageIds);
      const questions = writeWithoutWaiting(bank, () => finishSubjectInstall(bank, slug, "server"));
      const counts = getSubjectContentCounts(bank, slug);
      onProgress({ stage: "done", pct: 100 });
      log.info(`[packageInstaller] ${slug}: v${formatVersion} installed — ${JSON.stringify(counts)}`);
      return { success: true, questions, counts, formatVersion };
    }
  };
}
