import { toast } from "sonner";

const SIGN_IN = "/login/";
const PARTING_WORDS = "vazuzevu_parting_words";

interface PartingWords {
  message: string;
  durationMs?: number;
}

/**
 * Where every end of a session leads. The page is loaded anew, so that nothing of the student who was
 * signed in stays in its memory; what there is to say is said by the new page.
 */
export function goToSignIn(words?: PartingWords) {
  if (words) sessionStorage.setItem(PARTING_WORDS, JSON.stringify(words));
  if (`${location.pathname}/`.startsWith(SIGN_IN)) sayPartingWords();
  else location.assign(SIGN_IN);
}

export function sayPartingWords() {
  const words = sessionStorage.getItem(PARTING_WORDS);
  if (!words) return;
  sessionStorage.removeItem(PARTING_WORDS);
  const { message, durationMs }: PartingWords = JSON.parse(words);
  toast.error(message, { duration: durationMs });
}
