import { messageOf } from "#common/failure.ts";
import { getInstalledSubjectNames } from "~/lib/account/user-stats.ts";
import { requireBridge } from "~/lib/bridge.ts";
import { stored } from "~/lib/storage/stored.ts";
import { addInstalledSubjectName, loadVersions } from "~/lib/subjects/versions.ts";
import { fmtSize } from "~/lib/words/file-size.ts";
import {
  fetchPackage,
  installPackageToDb,
  isInstalled,
  type PackageStep,
  shippedBundle,
} from "../../../../core/services/subject-package.ts";
import { LOCAL, rememberSubject } from "../../../../core/services/subject-versions.ts";

export interface Progress {
  percent: number;
  text: string;
}

type Report = (percent: number, text: string) => void;

const FAILURES = {
  undelivered: "Package download failed",
  damaged: "Checksum mismatch — file may be corrupted",
};

/**
 * Installs the server's newest package. If that fails and the student doesn't have the subject yet, installs local
 * content instead. Returns a message for the student; throws if nothing could be installed.
 */
export async function downloadSubject(slug: string, name: string, report: Report) {
  try {
    const questions = await installFromServer(slug, name, report);
    report(100, `Installed — ${questions} questions ready`);
    return `${name} ready — ${questions} questions installed`;
  } catch (failure) {
    console.warn("[DM] Server download failed:", messageOf(failure));
    if (getInstalledSubjectNames().includes(name) && (await isInstalled(slug))) throw failure;
  }
  report(40, "Server unavailable — loading bundled content…");
  const missing = { none: `No local bundle for ${slug}`, empty: "Local bundle is empty" };
  const questions = await installLocal(slug, name, missing, () =>
    report(75, "Installing bundled content into database…"),
  );
  report(100, `Installed — ${questions} questions ready`);
  return `${name} ready to use (${questions} questions installed locally)`;
}

/** Installs a subject's local content without asking the server. */
export async function addSubjectLocal(slug: string, name: string) {
  const missing = { none: `No bundle for ${slug}`, empty: "Bundle is empty" };
  const questions = await installLocal(slug, name, missing);
  return `${name} added — ${questions} questions ready`;
}

async function installFromServer(slug: string, name: string, report: Report) {
  const payload = await fetchPackage(slug, (step) => report(...progressAt(step)), FAILURES);
  report(88, "Installing into database…");
  const waiting = stored.pendingPackage(slug);
  // Without room for this copy, a package whose installation is interrupted is downloaded again.
  waiting.write(payload);
  const questions = await installPackageToDb(slug, payload);
  waiting.remove();
  rememberSubject(slug, name, payload.version, { questions, flashcards: payload.flashcards?.length ?? 0 });
  return questions;
}

/** Installs the shipped bundle, unless another student on this computer has installed the subject already. */
async function installLocal(
  slug: string,
  name: string,
  missing: { none: string; empty: string },
  onInstall = () => {},
) {
  if (await isInstalled(slug)) {
    const counts = await requireBridge().query.getSubjectContentCounts(slug);
    if (loadVersions()[slug]) addInstalledSubjectName(name);
    else rememberSubject(slug, name, LOCAL, counts);
    return counts.questions;
  }
  const { status, bundle } = await shippedBundle(slug);
  if (status !== 200) throw new Error(missing.none);
  if (!bundle.questions?.length) throw new Error(missing.empty);
  onInstall();
  const questions = await installPackageToDb(slug, bundle);
  rememberSubject(slug, name, LOCAL, { questions, flashcards: bundle.flashcards?.length ?? 0 });
  return questions;
}

function progressAt(step: PackageStep): [percent: number, text: string] {
  switch (step.at) {
    case "request":
      return [5, "Requesting download URL…"];
    case "download":
      return [10, "Downloading package…"];
    case "arrival": {
      const { received, fileSize } = step;
      const percent = fileSize > 0 ? Math.min(70, 10 + (received / fileSize) * 60) : 40;
      return [percent, `Downloading… ${[received, fileSize].map(fmtSize).filter(Boolean).join(" of ")}`];
    }
    case "verification":
      return [72, "Verifying checksum…"];
    case "opening":
    case "opened":
      return [78, "Decrypting package…"];
  }
}
