import { currentAccount } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory, writeOrEvictResults } from "./history.ts";

/** The server's version of the account's tests at the last download. */
export interface PulledVersion {
  version: string;
  /** Id of the newest test at that time; empty if there was none. */
  newest: string;
  /** Whose tests they were. Earlier versions didn't tell the learner model about them, and have none here. */
  account?: string;
}

/** Returns undefined if all tests must be downloaded again: a history that was restored or cleared may lack some. */
export function pulledVersion(place = stored.pulledVersion) {
  const pulled = place.read();
  const isComplete = pulled?.newest === "" || getTestHistory().some(({ id }) => id === pulled?.newest);
  return isInStep(place) && isComplete ? pulled?.version : undefined;
}

export function rememberVersion(version: string | undefined, place = stored.pulledVersion) {
  const state = { newest: getTestHistory()[0]?.id ?? "", account: currentAccount() };
  // Worth removing the oldest questions: without the version, each start would download the whole history.
  if (!version || !writeOrEvictResults(() => place.write({ version, ...state }))) place.remove();
}

/** False if the account may lack tests of this computer: those of another account, such as a trial's, or of a backup. */
export const isInStep = (place: typeof stored.pulledVersion) => place.read()?.account === currentAccount();

/** Call this after adding tests from a backup: the next download also sends the account those that it lacks. */
export function noteRestoredTests() {
  const pulled = stored.pulledVersion.read();
  if (pulled) stored.pulledVersion.write({ ...pulled, account: "" });
}
