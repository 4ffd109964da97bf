import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { bridge } from "../bridge.ts";
import { singleFlight } from "../single-flight.ts";
import { stored } from "../storage/stored.ts";
import { type CatalogSubject, loadSubjectCatalog, resolveSlug } from "./catalog.ts";
import { type ContentVersionRecord, loadVersions } from "./versions.ts";

/** True if the server's package has another version than the installed one. It may also be an older one. */
export function isSubjectStale(record?: Partial<ContentVersionRecord>, offered?: CatalogSubject) {
  if (!offered?.hasPackage || offered.version === null) return false;
  return record?.source === "bundle" || String(record?.version) !== offered.version;
}

/** Finds subjects with an update and stores them for the home page. */
export const checkContentUpdatesAtLaunch = singleFlight(async () => {
  const names = getInstalledSubjectNames();
  if (names.length === 0) return [];
  // The student's list may contain subjects that aren't installed here.
  const here = await bridge()
    ?.query.listInstalledSubjects()
    .catch(() => undefined);
  const { subjects } = await loadSubjectCatalog();
  const versions = loadVersions();
  const stale = names
    .map((name) => resolveSlug(name, subjects))
    .filter((slug) => {
      const offered = subjects.find((subject) => subject.slug === slug);
      return isSubjectStale(versions[slug], offered) && here?.includes(slug) !== false;
    });
  stored.contentUpdatesPending.write(stale);
  return stale;
});

export const pendingContentUpdates = () => stored.contentUpdatesPending.read();
