import { loadTasks, type StudyTask } from "../plan/study-tasks.ts";
import { stored } from "../stored.ts";

const LEAST_XP = 5;
const MINUTES_PER_XP = 3;
const USUAL_MINUTES = 20;

/** Pays XP for newly completed study tasks, each only once, and answers the total. */
export function settleXp(tasks: StudyTask[] = loadTasks()) {
  const ledger = { ...stored.xpLedger.read() };
  const unpaid = tasks.filter(({ id, completed }) => completed && !Object.hasOwn(ledger, id));
  for (const task of unpaid) ledger[task.id] = xpFor(task);
  if (unpaid.length > 0) stored.xpLedger.keep(ledger);
  return totalXp(ledger);
}

export const totalXp = (ledger: Record<string, unknown>) =>
  Object.values(ledger)
    .filter((xp): xp is number => Number.isFinite(xp))
    .reduce((total, xp) => total + xp, 0);

function xpFor({ estimatedMins }: StudyTask) {
  const minutes = estimatedMins && estimatedMins > 0 ? estimatedMins : USUAL_MINUTES;
  return Math.max(LEAST_XP, Math.round(minutes / MINUTES_PER_XP));
}
