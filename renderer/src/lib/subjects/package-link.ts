import { subjects } from "#common/api/subjects.ts";
import { messageOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { whyUnreachable } from "../api/why-failed.ts";
import { ConnectionLost, InstallError } from "./install-progress.ts";

export type PackageLink = Awaited<ReturnType<typeof requestPackageLink>>;

/** Requests a package's download link and key. */
export async function requestPackageLink(slug: string) {
  const body = { subjectSlug: slug, lean: true };
  const { signedUrl, packageKey, ...link } = await call(subjects.packageLink, { body }).catch((failure) => {
    const Failure = failure instanceof ApiError && failure.isNetworkError ? ConnectionLost : InstallError;
    throw new Failure(describeLinkFailure(failure), "requesting");
  });
  if (!signedUrl || !packageKey) {
    throw new InstallError("The server did not return a usable download.", "requesting");
  }
  return { signedUrl, packageKey, ...link };
}

function describeLinkFailure(failure: unknown) {
  if (!(failure instanceof ApiError)) return messageOf(failure);
  const { status, data } = failure;
  if (status === 0) return whyUnreachable("Could not reach the server — check your connection.");
  if (status === 401) return failure.message;
  if (status === 404) return "The server has no package published for this subject yet.";
  const { message, error } = isRecord(data) ? data : {};
  return String(message || error || `Server error (${status}).`);
}
