import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory, writeOrEvictResults } from "./history.ts";

/** The server's version of the account's tests at the last download. */
export interface PulledVersion {
  version: string;
  /** Id of the newest test at that time; empty if there was none. */
  newest: string;
}

/** Returns undefined if all tests must be downloaded again: a history that was restored or cleared may lack some. */
export function pulledVersion(place = stored.pulledVersion) {
  const pulled = place.read();
  const isComplete = pulled?.newest === "" || getTestHistory().some(({ id }) => id === pulled?.newest);
  return isComplete ? pulled?.version : undefined;
}

export function rememberVersion(version: string | undefined, place = stored.pulledVersion) {
  const [newest] = getTestHistory();
  // Worth removing the oldest result: without the version, each start would download the whole history.
  const isKept = version && writeOrEvictResults(() => place.write({ version, newest: newest?.id ?? "" }));
  if (!isKept) place.remove();
}
