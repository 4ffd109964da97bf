import { messageOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import apiClient, { ApiError } from "../api/client.ts";
import { ENDPOINTS } from "../api/config.ts";
import { InstallError } from "./install-progress.ts";

export interface PackageLink {
  signedUrl: string;
  packageKey: string;
  checksum?: string;
  version?: string | number | null;
}

/** Asks the server where a subject's package is, and for the key that opens it. */
export async function requestPackageLink(slug: string) {
  const { data: link } = await apiClient
    .post<Partial<PackageLink> | null>(ENDPOINTS.CONTENT_DOWNLOAD_URL, { subjectSlug: slug, lean: true })
    .catch((failure) => {
      throw new InstallError(describeLinkFailure(failure), "requesting");
    });
  if (!link?.signedUrl || !link.packageKey) {
    throw new InstallError("The server did not return a usable download.", "requesting");
  }
  return link as PackageLink;
}

function describeLinkFailure(failure: unknown) {
  if (!(failure instanceof ApiError)) return messageOf(failure);
  const { status, data } = failure;
  if (status === 0) return "Could not reach the server — check your connection.";
  if (status === 401) return "Your session has expired — sign in again to download.";
  if (status === 404) return "The server has no package published for this subject yet.";
  const { message, error } = isRecord(data) ? data : {};
  return String(message || error || `Server error (${status}).`);
}
