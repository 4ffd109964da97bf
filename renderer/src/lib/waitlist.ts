import { waitlist } from "#common/api/waitlist.ts";
import { WEBSITE } from "#common/settings.ts";
import { call, errorResponse } from "./api/call.ts";
import { getUser } from "./session/session.ts";

interface WaitlistOptions {
  /** Sends the request without a session. */
  isAnonymous?: boolean;
}

/** Joins the waitlist and returns the student's position. Rejects with a message. */
export async function joinWaitlist(
  phoneOrEmail: string,
  requestedStage: string,
  options: WaitlistOptions = {},
) {
  const state = getUser()?.state;
  const body = { phoneOrEmail, requestedStage, ...(state && { state }) };
  // Students who have joined before get an error status, but also their position.
  const answer = await call(waitlist.join, { body, ...options }).catch(errorResponse(waitlist.join));
  if (!answer.success) throw new Error(answer.error || "Failed to join");
  return answer;
}

export interface Standing {
  position: number;
  /** Number of friends who joined with the student's code. */
  friends: number;
}

/** Updates the position; keeps values that the server doesn't send. */
export async function standingNow(
  code: string,
  before: Standing,
  options: WaitlistOptions = {},
): Promise<Standing> {
  const stats = await call(waitlist.stats, { params: { code }, ...options });
  if (!stats.success) return before;
  return { position: stats.position ?? before.position, friends: stats.totalJoined ?? before.friends };
}

export const waitlistShareText = (code: string, stage: string) =>
  `I just joined the waitlist for Vazuzevu${stage && ` (${stage})`} — Nigeria's vazuzevu study app! Join me using my link and we both move up the waitlist:\n\n${WEBSITE}/waitlist?ref=${code}`;
