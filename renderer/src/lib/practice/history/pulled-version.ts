import { stored } from "~/lib/storage/stored.ts";
import { getTestHistory, inPlaceOfOldest } from "./history.ts";

/** Which version of the account's tests stands in the history here. */
export interface PulledVersion {
  version: string;
  /** The newest test at that moment. */
  newest: string;
}

/** Undefined when the tests must come anew: a history that was restored or cleared since may lack some. */
export function pulledVersion() {
  const pulled = stored.pulledVersion.read();
  return getTestHistory().some(({ id }) => id === pulled?.newest) ? pulled?.version : undefined;
}

export function rememberVersion(version: string | undefined) {
  const [newest] = getTestHistory();
  // Without it each start would download the whole history again, which takes more than its oldest result is worth.
  const isKept =
    version && newest && inPlaceOfOldest(() => stored.pulledVersion.write({ version, newest: newest.id }));
  if (!isKept) stored.pulledVersion.remove();
}
