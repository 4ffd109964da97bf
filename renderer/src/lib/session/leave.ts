import { pageAt, pathTo } from "../navigation/pages.ts";
import { stored } from "../storage/stored.ts";
import { tell } from "../tell.ts";

export interface SignInNotice {
  message: string;
  /** Without it, something went wrong. */
  tone?: "success";
  durationMs?: number;
}

/**
 * Where every end of a session leads. The page is loaded anew, so that nothing of the student who was
 * signed in stays in its memory; what there is to say is said by the new page.
 */
export function goToSignIn(words?: SignInNotice) {
  if (words) stored.signInNotice.keep(words);
  if (pageAt(location.pathname)?.name === "login") showSignInNotice();
  else location.assign(pathTo("login"));
}

export function showSignInNotice() {
  const words = stored.signInNotice.read();
  if (!words) return;
  stored.signInNotice.remove();
  const { message, tone = "error", durationMs } = words;
  tell[tone](message, { durationMs });
}
