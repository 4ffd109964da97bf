import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory, writeOrEvictResults } from "./history.ts";

/** The server's version of the account's tests at the last download. */
export interface PulledVersion {
  version: string;
  /** Id of the newest test at that time; empty if there was none. */
  newest: string;
  /** Missing in earlier versions, which deleted all but fifty tests. They are downloaded again. */
  keepsAll?: true;
}

/** Returns undefined if all tests must be downloaded again: a history that was restored or cleared may lack some. */
export function pulledVersion(place = stored.pulledVersion) {
  const pulled = place.read();
  const isComplete = pulled?.newest === "" || getTestHistory().some(({ id }) => id === pulled?.newest);
  return pulled?.keepsAll && isComplete ? pulled.version : undefined;
}

export function rememberVersion(version: string | undefined, place = stored.pulledVersion) {
  const [newest] = getTestHistory();
  const pulled = { version: version ?? "", newest: newest?.id ?? "", keepsAll: true } as const;
  // Worth removing the oldest questions: without the version, each start would download the whole history.
  const isKept = version && writeOrEvictResults(() => place.write(pulled));
  if (!isKept) place.remove();
}
