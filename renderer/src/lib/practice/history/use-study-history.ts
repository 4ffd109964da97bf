import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";

/** Returns the finished tests. The page is also rendered again when days with other study arrive, as streaks need them. */
export function useStudyHistory() {
  useStored(stored.studyDays);
  return useStored(stored.testHistory);
}
