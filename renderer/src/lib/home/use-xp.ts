import { useEffect } from "react";
import { stored } from "../stored.ts";
import { useStored } from "../use-stored.ts";
import { settleXp, totalXp } from "./xp-ledger.ts";

/** The student's total. Tasks that were completed are paid for as soon as one looks. */
export function useXp() {
  const tasks = useStored(stored.studyTasks);
  useEffect(() => void settleXp(tasks), [tasks]);
  return totalXp(useStored(stored.xpLedger));
}
