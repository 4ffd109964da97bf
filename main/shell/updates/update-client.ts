import { copyFile, mkdir, readdir, rm, writeFile } from "node:fs/promises";
import { basename, join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { compareVersions } from "#common/compare-versions.ts";
import { fullMessageOf } from "#common/failure.ts";
import { requireRoom } from "../../disk-space.ts";
import { downloadFile, LostConnection, PermanentError, sizeOf } from "../../download-file.ts";
import { readJsonFile } from "../../read-json-file.ts";
import { createEvents } from "../events.ts";
import type { UpdateClient, UpdateOptions } from "../interface.ts";
import { feedAddress, type Offer, readFeed } from "./feed.ts";
import { removeLeftovers, replaceAppImage, runInstaller, startAlone, verify } from "./install.ts";

const FEED_TIMEOUT_MS = 30_000;
/** How long a run in which no page has worked may take to download an update. The next run continues the download. */
const CATCH_UP_LIMIT_MS = 10 * 60_000;
/** How long a package with a wrong hash isn't downloaded again: students pay for the data. */
const SPOILT_FOR_MS = 24 * 60 * 60 * 1000;
const MB = 2 ** 20;

/** The last package whose hash didn't match the feed. Kept in a file, as students start the application many times a day. */
interface Spoilt {
  sha512: string;
  message: string;
  since: number;
}

type UpdateEvents = Record<"available" | "downloaded", [version: string]> &
  Record<"progress", [percent: number]> &
  Record<"error", [failure: Error]>;

interface UpdateDependencies {
  userData: string;
  fetch: typeof globalThis.fetch;
  platform?: NodeJS.Platform;
  retryDelayMs?: number[];
}

export interface HostedUpdateClient extends UpdateClient {
  /** Downloads a newer version, if there is one. Also resolves if that fails, takes too long or is aborted. */
  catchUp(signal: AbortSignal): Promise<void>;
  /** Called last when quitting: installs the downloaded version, and starts it if `install` was called. */
  finish(): Promise<void>;
}

/** Checks the feed, downloads the package of a newer version and installs it. */
export function createUpdateClient(
  { feed, version, installs, appImage, installFolder, log }: UpdateOptions,
  { userData, fetch, platform = process.platform, retryDelayMs }: UpdateDependencies,
): HostedUpdateClient {
  const events = createEvents<UpdateEvents>();
  const folder = join(userData, "updates");
  const spoiltFile = join(folder, "spoilt.json");
  let downloading: Promise<void> | null = null;
  let downloaded: { offer: Offer; file: string } | null = null;
  let isInstalled = false;
  let installing: Promise<void> = Promise.resolve();
  let startNew: (() => Promise<void>) | null = null;
  let finishing: Promise<void> | null = null;

  async function check() {
    try {
      const offer = readFeed(await fetchFeed(), feed);
      // The feed can be set back to an older version to stop a release.
      if (compareVersions(offer.version, version) <= 0) {
        // Removes the package of a version that was installed since.
        if (!downloading && !downloaded) await rm(folder, { recursive: true, force: true });
        return null;
      }
      const spoilt = readJsonFile<Spoilt>(spoiltFile);
      // The clock may have been wrong then, and ahead.
      const isRecent = spoilt && Math.abs(Date.now() - spoilt.since) < SPOILT_FOR_MS;
      if (isRecent && spoilt.sha512 === offer.sha512) throw new Error(spoilt.message);
      events.emit("available", offer.version);
      if (installs) {
        downloading ??= download(offer).finally(() => {
          downloading = null;
        });
      }
      return offer.version;
    } catch (failure) {
      events.emit("error", failure as Error);
      throw failure;
    }
  }

  async function fetchFeed() {
    // Redirects are refused: they come from a school's login page or an attacker.
    const request = {
      redirect: "error",
      cache: "no-store",
      signal: AbortSignal.timeout(FEED_TIMEOUT_MS),
    } as const;
    const response = await fetch(feedAddress(feed, platform), request).catch(unreachable);
    const text = await response.text().catch(unreachable);
    if (!response.ok) throw new Error(`The update feed answered ${response.status}.`);
    return text;
  }

  async function download(offer: Offer) {
    if (offer.sha512 === downloaded?.offer.sha512) return;
    // The name contains the hash, so that a download never resumes from part of another file.
    const name = `${offer.sha512.slice(0, 16)}-${basename(offer.url)}`;
    const file = join(folder, name);
    try {
      await mkdir(folder, { recursive: true });
      const others = (await readdir(folder)).filter((other) => !other.startsWith(name));
      await Promise.all(others.map((other) => rm(join(folder, other), { recursive: true, force: true })));
      const isWhole = (path: string) =>
        verify(path, offer).then(
          () => true,
          () => false,
        );
      // An earlier run may have downloaded it already.
      if (!(await isWhole(file))) {
        await requireRoomFor(offer, offer.size - sizeOf(`${file}.part`));
        // The last run may have installed it while this one, still the old version, was starting.
        if (appImage && (await isWhole(appImage))) await copyFile(appImage, file);
        else await fetchFile(offer, file);
      }
      downloaded = { offer, file };
      events.emit("downloaded", offer.version);
    } catch (failure) {
      events.emit("error", failure as Error);
    }
  }

  async function requireRoomFor(offer: Offer, toDownload: number) {
    if (installFolder) await removeLeftovers(installFolder, join(folder, "trash"));
    requireRoom(folder, toDownload + roomToInstall(offer));
  }

  /**
   * Room that must be left after the download. The installer for Windows unpacks about four times its size beside the
   * running version, and refuses to leave less than 32 MB free. The AppImage removes the former version before it
   * unpacks itself, so only the student's work needs room.
   */
  const roomToInstall = ({ size }: Offer) => (platform === "win32" ? 4 * size + 32 * MB : 16 * MB);

  async function fetchFile({ url, size, sha512 }: Offer, file: string) {
    const partial = `${file}.part`;
    let isWhole = false;
    const outcome = await downloadFile({
      name: "the update",
      url,
      partial,
      complete: file,
      checksum: { algorithm: "sha512", value: sha512 },
      refetchesDamaged: false,
      refusalOf: (address) =>
        new URL(address).origin === new URL(feed).origin ? null : "The update was to come from another host.",
      fetch,
      log,
      onProgress({ received, total, pct }) {
        // Stops before the student pays for a wrong file.
        if (total > 0 && total !== size)
          throw new PermanentError("The update's file is not the one of the feed.");
        isWhole = received === size;
        events.emit("progress", pct);
      },
      retryDelayMs,
    });
    if (outcome.success) return;
    if (outcome.failure instanceof LostConnection) unreachable(outcome.failure);
    if (outcome.failure instanceof PermanentError) await rm(partial, { force: true });
    if (isWhole) {
      const spoilt: Spoilt = { sha512, message: outcome.error, since: Date.now() };
      await writeFile(spoiltFile, JSON.stringify(spoilt));
    }
    throw new Error(outcome.error, { cause: outcome.failure });
  }

  /** One after the other: the student may close the window right after asking for a restart. */
  function install(wanted: { restarts: boolean }) {
    installing = installing.catch(() => {}).then(() => installOnce(wanted));
    return installing;
  }

  async function installOnce({ restarts }: { restarts: boolean }) {
    if (!downloaded || isInstalled) return;
    const { offer, file } = downloaded;
    if (appImage) {
      await replaceAppImage(appImage, file, offer);
      if (restarts) startNew = () => startAlone(appImage);
    } else {
      await requireRoomFor(offer, 0);
      await runInstaller(file, offer, restarts);
    }
    isInstalled = true;
  }

  return {
    on: events.on,
    check,
    async catchUp(signal) {
      if (!installs || downloaded || signal.aborted) return;
      log.info("no page has worked, so a newer version is installed before the end, if there is one");
      const limit = pause(CATCH_UP_LIMIT_MS, undefined, { signal, ref: false });
      // A failed check has been emitted as an error, and an aborted pause has done its work.
      await Promise.race([check().then(() => downloading), limit]).catch(() => {});
    },
    install: () => install({ restarts: true }),
    finish() {
      finishing ??= install({ restarts: false })
        .then(() => startNew?.())
        .catch((failure) => log.warn("not installed at the end:", fullMessageOf(failure)));
      return finishing;
    },
  };
}

/** Throws a network error, which callers recognise and don't report. */
function unreachable(cause: unknown): never {
  throw new Error(`ERR_NETWORK: the download server can't be reached (${fullMessageOf(cause)})`, { cause });
}
