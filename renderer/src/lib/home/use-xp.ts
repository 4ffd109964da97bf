import { useEffect } from "react";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { settleXp, totalXp, withPayFor } from "./xp-ledger.ts";

/** The student's total. Tasks that were completed are paid for as soon as one looks. */
export function useXp() {
  const tasks = useStored(stored.studyTasks);
  useEffect(() => void settleXp(tasks), [tasks]);
  // What is earned shows at once, and also when there is no room to write it down.
  return totalXp(withPayFor(tasks, useStored(stored.xpLedger)));
}
