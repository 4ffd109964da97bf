import { useEffect, useState } from "react";
import type { LessonDoc } from "#common/learn/documents.ts";
import { localLessons } from "./store.ts";

/** The lessons on this computer, as they were when the page was opened. */
export function useLocalLessons() {
  const [lessons, setLessons] = useState<LessonDoc[]>();
  useEffect(() => {
    let isShown = true;
    localLessons()
      .catch(() => [])
      .then((stored) => isShown && setLessons(stored));
    return () => {
      isShown = false;
    };
  }, []);
  return lessons;
}
