import { waitlist } from "#common/api/waitlist.ts";
import { WEBSITE } from "#common/settings.ts";
import { answerOfRefusal, call } from "./api/call.ts";
import { getUser } from "./session/session.ts";

/** Answers the student's place in the line; fails with a sentence. */
export async function joinWaitlist(phoneOrEmail: string, requestedStage: string) {
  const state = getUser()?.state;
  const body = { phoneOrEmail, requestedStage, ...(state && { state }) };
  // Who has joined before may be refused by the status, and be told their place all the same.
  const answer = await call(waitlist.join, { body }).catch(answerOfRefusal(waitlist.join));
  if (!answer.success) throw new Error(answer.error || "Failed to join");
  return answer;
}

export interface Standing {
  position: number;
  /** Friends who joined with the student's code. */
  friends: number;
}

/** What the server doesn't say stays as it was. */
export async function standingNow(code: string, before: Standing): Promise<Standing> {
  const stats = await call(waitlist.stats, { params: { code } });
  if (!stats.success) return before;
  return { position: stats.position ?? before.position, friends: stats.totalJoined ?? before.friends };
}

export const waitlistShareText = (code: string, stage: string) =>
  `I just joined the waitlist for Vazuzevu${stage && ` (${stage})`} — Nigeria's vazuzevu study app! Join me using my link and we both move up the waitlist:\n\n${WEBSITE}/waitlist?ref=${code}`;
