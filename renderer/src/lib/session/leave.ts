import { pageAt, pathTo } from "../navigation/pages.ts";
import { stored } from "../storage/stored.ts";
import { tell } from "../tell.ts";

export interface PartingWords {
  message: string;
  /** Without it, something went wrong. */
  tone?: "success";
  durationMs?: number;
}

/**
 * Where every end of a session leads. The page is loaded anew, so that nothing of the student who was
 * signed in stays in its memory; what there is to say is said by the new page.
 */
export function goToSignIn(words?: PartingWords) {
  if (words) stored.partingWords.keep(words);
  if (pageAt(location.pathname)?.name === "login") sayPartingWords();
  else location.assign(pathTo("login"));
}

export function sayPartingWords() {
  const words = stored.partingWords.read();
  if (!words) return;
  stored.partingWords.remove();
  const { message, tone = "error", durationMs } = words;
  tell[tone](message, { durationMs });
}
