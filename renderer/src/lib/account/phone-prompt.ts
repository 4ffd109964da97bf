import { getUser, isSignedIn } from "../session.ts";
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

/** Nobody is asked twice by one page load. */
const promptedUserIds = new Set<string>();

/** Whom the page at this path might ask for a phone number; nothing when it may ask nobody. */
export function whoMayBeAsked(path: string) {
  const id = promptAllowedOn(path) && isSignedIn() ? getUser()?.id : undefined;
  return id && !promptedUserIds.has(id) ? id : undefined;
}

/** How firmly the server wants the number now; nothing when it doesn't. */
export async function wantedPrompt(): Promise<"soft" | "required" | undefined> {
  if (!(await smsAvailable())) return undefined;
  const identity = await getAccountIdentity();
  if (!identity || identity.phone.verified) return undefined;
  const { state, showNow } = identity.phonePrompt;
  if (state === "none" || !showNow) return undefined;
  return state === "required" ? "required" : "soft";
}

export function notePromptShown(id: string) {
  promptedUserIds.add(id);
  void markPhonePromptSeen();
}
