import { useEffect } from "react";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { settleXp, totalXp, withPayFor } from "./xp-ledger.ts";

/** Returns the student's total XP, and records XP for newly completed tasks. */
export function useXp() {
  const tasks = useStored(stored.studyTasks);
  useEffect(() => void settleXp(tasks), [tasks]);
  // Add unrecorded XP here: it shows at once, even if the storage is too full to record it.
  return totalXp(withPayFor(tasks, useStored(stored.xpLedger)));
}
