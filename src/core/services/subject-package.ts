import { subjects } from "#common/api/subjects.ts";
import { isRecord } from "#common/is-record.ts";
import type { PackageOrigin, PackagePayload } from "#common/records.ts";
import { isValidSlug } from "#common/slugs.ts";
import { call } from "~/lib/api/call.ts";
import { ApiError } from "~/lib/api/client.ts";
import { idleTimeout } from "~/lib/api/idle-timeout.ts";
import { beginContentSyncAnew } from "~/lib/subjects/content-sync.ts";
import { basePath } from "../address.ts";
import { db } from "../db/db.ts";
import { decryptPackage, joined, sha256Hex } from "./package-opening.ts";

/** How far a package has come on its way from the server. */
export type PackageStep =
  | { at: "request" | "download" | "verification" | "opening" }
  | { at: "arrival"; received: number; fileSize: number }
  | { at: "opened"; piece: number; pieces: number };

/** In the words of the page that asks for it. */
interface Failures {
  undelivered: string;
  damaged: string;
}

export type ServerPackage = PackagePayload & Required<PackageOrigin>;

/** Downloads a subject's newest package, checks and opens it. One without questions is none. */
export async function fetchPackage(
  slug: string,
  tell: (step: PackageStep) => void,
  { undelivered, damaged }: Failures,
): Promise<ServerPackage> {
  tell({ at: "request" });
  const { signedUrl, packageKey = "", checksum, fileSize = 0, version } = await requestLink(slug);

  tell({ at: "download" });
  const onArrival = (received: number) => tell({ at: "arrival", received, fileSize });
  const file = signedUrl && (await download(signedUrl, onArrival).catch(() => null));
  if (!file) throw new Error(undelivered);

  tell({ at: "verification" });
  if ((await sha256Hex(file)) !== checksum) throw new Error(damaged);

  tell({ at: "opening" });
  const payload = await decryptPackage(file, packageKey, (piece, pieces) =>
    tell({ at: "opened", piece, pieces }),
  );
  // Installed, it would empty the subject.
  if (!payload.questions?.length) throw new Error(EMPTY_PACKAGE);
  return { ...payload, source: "server", version: String(version ?? 1) };
}

const EMPTY_PACKAGE = "installBundle returned 0 questions — package may be empty";

const requestLink = (slug: string) =>
  call(subjects.packageLink, { body: { subjectSlug: slug }, isAnonymous: true }).catch((failure) => {
    if (!(failure instanceof ApiError) || failure.status === 0) throw failure;
    const { error } = isRecord(failure.data) ? failure.data : {};
    throw new Error(typeof error === "string" && error ? error : `Server error ${failure.status}`);
  });

/** Null when it is refused. */
async function download(url: string, onArrival: (received: number) => void) {
  const limit = idleTimeout();
  try {
    const { ok, body } = await fetch(url, { signal: limit.signal });
    if (!ok || !body) return null;
    const reader = body.getReader();
    const chunks: Uint8Array[] = [];
    let received = 0;
    for (let next = await reader.read(); !next.done; next = await reader.read()) {
      limit.onData();
      chunks.push(next.value);
      received += next.value.length;
      onArrival(received);
    }
    return joined(chunks);
  } finally {
    limit.end();
  }
}

/** The copy that ships with the application, which holds only the latest year; none where the status isn't 200. */
export async function shippedBundle(slug: string): Promise<{ status: number; bundle: PackagePayload }> {
  if (!isValidSlug(slug)) return { status: 404, bundle: {} };
  const answer = await fetch(`${basePath()}core/data/bundles/${slug}.json`);
  // In the place of a missing file comes the page that says so.
  if (answer.headers.get("content-type")?.includes("html")) return { status: 404, bundle: {} };
  return { status: answer.status, bundle: answer.ok ? await answer.json() : {} };
}

/** Answers how many questions there are now. */
export async function installPackageToDb(slug: string, payload: PackagePayload) {
  await db.init();
  const count = db.installBundle(slug, payload);
  // The cards and notes that the sync had brought went with the rows that these replaced.
  beginContentSyncAnew();
  console.info(`[installPackageToDb] ${slug}: ${count} questions installed via db.installBundle`);
  return count;
}

/** A shipped bundle never takes the place of what is there already. */
export async function isInstalled(slug: string) {
  await db.init();
  return db.getInstalledSubjectSlugs().includes(slug);
}
