import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { useSubjectContentCounts } from "../use-question-bank.ts";
import { listSubjects } from "./subject-list.ts";
import { useServerCatalog } from "./use-server-catalog.ts";

/** The student's subjects and all others in the catalog, split into installed and available ones. */
export function useListedSubjects(names: string[]) {
  const { data: catalog } = useServerCatalog();
  const versions = useStored(stored.contentVersions);
  const { data: counts = {} } = useSubjectContentCounts(names);
  return listSubjects(names, catalog.subjects, versions, counts);
}
