import { learn, type ProblemReport } from "#common/api/learn.ts";
import { call } from "../api/call.ts";

/** Sends a report about a lesson or card. Returns true if it has arrived. */
export function reportProblem(
  itemType: ProblemReport["itemType"],
  itemId: string,
  itemVersion: number,
  where: string,
  reason: ProblemReport["reason"],
) {
  const body = { itemType, itemId, itemVersion, where, reason, detail: "" };
  return call(learn.report, { body }).then(
    () => true,
    () => false,
  );
}
