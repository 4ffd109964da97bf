import { getUser, isSignedIn } from "../session/session.ts";
import { getAccountIdentity, markPhonePromptSeen, smsAvailable } from "./account-phone.ts";

/** Where nobody is interrupted, with all that lies below them. */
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

/** Whom this page load has asked, or knows the number of: the server isn't called for them at every step. */
const settledUserIds = new Set<string>();

/** Whom the page at this path might ask for a phone number; nothing when it may ask nobody. */
export function whoMayBeAsked(path: string) {
  const id = promptAllowedOn(path) && isSignedIn() ? getUser()?.id : undefined;
  return id && !settledUserIds.has(id) ? id : undefined;
}

/** How firmly the server wants the number now; nothing when it doesn't. */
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
