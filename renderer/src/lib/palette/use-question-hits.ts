import { useEffect, useState } from "react";
import type { QuestionHit } from "#common/records.ts";
import { bridge } from "../bridge.ts";

const FEWEST_LETTERS = 3;
const QUIET_MS = 250;

/** Questions of the bank that hold the typed text, once the student pauses. */
export function useQuestionHits(typed: string, subjects: string[]) {
  const text = typed.trim();
  const isSearched = text.length >= FEWEST_LETTERS && subjects.length > 0 && bridge() !== undefined;
  const [found, setFound] = useState({ text: "", hits: NONE });

  useEffect(() => {
    if (!isSearched) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const hits = await bridge()
        ?.query.findQuestions(subjects, text)
        .catch(() => NONE);
      if (isCurrent) setFound({ text, hits: hits ?? NONE });
    }, QUIET_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [isSearched, text, subjects]);

  return {
    /** The last ones stay until there are new ones, so that the list doesn't jump with every letter. */
    hits: isSearched ? found.hits : NONE,
    isSearching: isSearched && found.text !== text,
  };
}

const NONE: QuestionHit[] = [];
