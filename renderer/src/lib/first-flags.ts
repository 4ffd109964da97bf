import { MASTER_FLAG, SURFACED_FLAGS } from "#common/feature-flags.ts";
import { cachedFlags, type FeatureFlags, refreshFlags, sessionFlags, surfaceFlag } from "./flags.ts";
import { pathTo } from "./pages.ts";
import { stored } from "./stored.ts";

const EARLY_MS = 10_000;

/**
 * Fetches the flags once a page load. A new computer has none, so it would show the older screens until
 * the next start: when its first flags arrive early enough, the window reloads once.
 */
export async function refreshFlagsAtStart(reload = () => location.reload()) {
  const before = sessionFlags();
  const fresh = await refreshFlags();
  const isEarly = performance.now() <= EARLY_MS && !location.pathname.startsWith(pathTo("test-taking"));
  if (isEarly && areFirst(before, fresh) && canRemember()) reload();
}

const areFirst = (before: FeatureFlags, fresh: FeatureFlags) =>
  !(MASTER_FLAG in before) &&
  MASTER_FLAG in fresh &&
  SURFACED_FLAGS.some((name) => surfaceFlag(name, before) !== surfaceFlag(name, fresh));

/** A window that cannot remember that it has reloaded would do so for ever. */
const canRemember = () =>
  MASTER_FLAG in cachedFlags() && !stored.firstFlagsApplied.read() && stored.firstFlagsApplied.write("1");
