import { getUser, isSignedIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { AttemptOutboxItem } from "./attempt-upload.ts";

/** Returns the student whose results are collected, also after their session has expired. */
export const currentStudent = () => (isSignedIn() ? getUser() : stored.endedSession.read());

export function currentOwner() {
  const student = currentStudent();
  return student?.id || student?.email;
}

/** Returns the number of waiting tests. Each subject of a test is an upload of its own. */
export const waitingTestCount = () => testCount(waitingUploads());

/** Returns the number of tests that the server has refused for good. */
export const refusedTestCount = () => testCount(ownUploads().filter(({ isRefused }) => isRefused));

export const waitingUploads = () => ownUploads().filter(({ isRefused }) => !isRefused);

const testCount = (uploads: AttemptOutboxItem[]) =>
  new Set(uploads.map(({ payload }) => payload.details.resultId)).size;

export function ownUploads() {
  const owner = currentOwner();
  return owner ? stored.attemptOutbox.read().filter((item) => item.owner === owner) : [];
}
