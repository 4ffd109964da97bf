import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { subjectSlugOf } from "../subjects/subject-names.ts";
import { getSubjectUnits } from "../subjects/synced-content.ts";

/** A subject's lessons by unit, updated by the content sync. */
export function useSubjectUnits(subject: string) {
  useStored(stored.syncedLessons);
  useStored(stored.syncedUnits);
  return subject ? getSubjectUnits(subjectSlugOf(subject)) : [];
}
