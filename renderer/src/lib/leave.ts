import { stored } from "./stored.ts";
import { tell } from "./tell.ts";

const SIGN_IN = "/login/";

export interface PartingWords {
  message: string;
  durationMs?: number;
}

/**
 * Where every end of a session leads. The page is loaded anew, so that nothing of the student who was
 * signed in stays in its memory; what there is to say is said by the new page.
 */
export function goToSignIn(words?: PartingWords) {
  if (words) stored.partingWords.keep(words);
  if (`${location.pathname}/`.startsWith(SIGN_IN)) sayPartingWords();
  else location.assign(SIGN_IN);
}

export function sayPartingWords() {
  const words = stored.partingWords.read();
  if (!words) return;
  stored.partingWords.remove();
  tell.error(words.message, words.durationMs);
}
