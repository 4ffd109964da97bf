import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory, writeOrEvictResults } from "./history.ts";

/** The server's version of the account's tests at the last download. */
export interface PulledVersion {
  version: string;
  /** Id of the newest test at that time. */
  newest: string;
}

/** Returns undefined if all tests must be downloaded again: a history that was restored or cleared may lack some. */
export function pulledVersion() {
  const pulled = stored.pulledVersion.read();
  return getTestHistory().some(({ id }) => id === pulled?.newest) ? pulled?.version : undefined;
}

export function rememberVersion(version: string | undefined) {
  const [newest] = getTestHistory();
  // Worth removing the oldest result: without the version, each start would download the whole history.
  const isKept =
    version &&
    newest &&
    writeOrEvictResults(() => stored.pulledVersion.write({ version, newest: newest.id }));
  if (!isKept) stored.pulledVersion.remove();
}
