import { useCallback, useEffect, useState } from "react";
import type { LessonDoc } from "../../../../../common/learn/documents.ts";
import type { LessonState } from "../../../../../common/learn/learner-records.ts";
import { loadLessonState, localManifest } from "../records/store.ts";
import { ensureLesson } from "../records/sync-documents.ts";

export interface NextLesson {
  id: string;
  title: string;
}

type LoadedLesson =
  | { phase: "loading" | "missing" }
  | {
      phase: "ready";
      doc: LessonDoc;
      /** Where the student left it. */
      saved: LessonState | null;
      next: NextLesson | null;
    };

/** A lesson from this computer or the server, with what the student has done of it. */
export function useLesson(id: string) {
  const [lesson, setLesson] = useState<LoadedLesson & { id?: string }>({ phase: "loading" });
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads anew
  useEffect(() => {
    let isWanted = true;
    setLesson({ phase: "loading" });
    loadLesson(id)
      .catch(() => ({ phase: "missing" }) as const)
      .then((loaded) => isWanted && setLesson({ ...loaded, id }));
    return () => {
      isWanted = false;
    };
  }, [id, attempt]);

  const reload = useCallback(() => setAttempt((before) => before + 1), []);
  // The address changes before the effect has run.
  return { lesson: lesson.id === id ? lesson : ({ phase: "loading" } as const), reload };
}

async function loadLesson(id: string): Promise<LoadedLesson> {
  const doc = id ? await ensureLesson(id) : null;
  if (!doc) return { phase: "missing" };
  const [saved, manifest] = await Promise.all([loadLessonState(id), localManifest(doc.subject)]);
  const lessons = manifest?.lessons ?? [];
  const place = lessons.findIndex((lesson) => lesson.id === id);
  const next = place === -1 ? undefined : lessons[place + 1];
  return { phase: "ready", doc, saved, next: next ? { id: next.id, title: next.title } : null };
}
