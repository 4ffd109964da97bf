import { useEffect, useState } from "react";
import type { QuestionRow } from "#common/records.ts";
import { bridge } from "../bridge.ts";

export interface QuestionHit {
  subject: string;
  question: QuestionRow;
}

const FEWEST_LETTERS = 3;
const QUIET_MS = 250;
const MOST_OF_A_SUBJECT = 5;
const MOST = 12;

/** Questions of the bank that hold the typed text, once the student pauses. */
export function useQuestionHits(typed: string, subjects: string[]) {
  const text = typed.trim();
  const isSearched = text.length >= FEWEST_LETTERS && subjects.length > 0 && bridge() !== undefined;
  const [found, setFound] = useState({ text: "", hits: NONE });

  useEffect(() => {
    if (!isSearched) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const hits = await searchAll(text, subjects);
      if (isCurrent) setFound({ text, hits });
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

async function searchAll(text: string, subjects: string[]) {
  const hits = subjects.map(async (subject) => {
    const questions = await bridge()
      ?.query.searchQuestions(subject, text, MOST_OF_A_SUBJECT)
      .catch(() => []);
    return (questions ?? []).map((question): QuestionHit => ({ subject, question }));
  });
  return (await Promise.all(hits)).flat().slice(0, MOST);
}
