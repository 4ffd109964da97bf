import { getUser, isSignedIn } from "../session/session.ts";
import { getAccountIdentity, markPhonePromptSeen, smsAvailable } from "./account-phone.ts";

/** Pages (with their subpages) on which the prompt never appears. */
const PHONE_PROMPT_BLOCKED_PATHS = [
  "/test-taking",
  "/mock",
  "/review",
  "/explainer",
  "/streak",
  "/daily-challenge",
  "/login",
  "/register",
  "/onboarding",
  "/phone-otp",
  "/profile-complete",
  "/role-selection",
  "/auth-method",
  "/education-stage",
  "/exam-track",
];

export const promptAllowedOn = (path: string) =>
  !PHONE_PROMPT_BLOCKED_PATHS.some((blocked) => path === blocked || path.startsWith(`${blocked}/`));

/** Students who were asked since this page load or have a number, so that the server isn't called again. */
const settledUserIds = new Set<string>();

/** Returns the id of the student who may be asked for a phone number on this page, if any. */
export function whoMayBeAsked(path: string) {
  const id = promptAllowedOn(path) && isSignedIn() ? getUser()?.id : undefined;
  return id && !settledUserIds.has(id) ? id : undefined;
}

/** Asks the server which kind of prompt to show; undefined for none. */
export async function wantedPrompt(id: string): Promise<"soft" | "required" | undefined> {
  if (!(await smsAvailable())) return undefined;
  const identity = await getAccountIdentity();
  if (identity?.phone.verified) settledUserIds.add(id);
  if (!identity || identity.phone.verified) return undefined;
  const { state, showNow } = identity.phonePrompt;
  if (state === "none" || !showNow) return undefined;
  return state === "required" ? "required" : "soft";
}

export function notePromptShown(id: string) {
  settledUserIds.add(id);
  void markPhonePromptSeen();
}
