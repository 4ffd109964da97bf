import { useEffect, useRef, useState } from "react";
import { bridge } from "~/lib/bridge.ts";
import { type TestDraft, withYearCounts } from "./test-draft.ts";

/** A draft that learns, once a visit, what the question bank holds for each of its subjects. */
export function useTestDraft(begin: () => TestDraft) {
  const [draft, setDraft] = useState(begin);
  const asked = useRef(new Set<string>());

  useEffect(() => {
    for (const name of Object.keys(draft.subjects)) {
      if (!bridge()?.query || asked.current.has(name)) continue;
      asked.current.add(name);
      void readYearCounts(name).then((counts) => setDraft((now) => withYearCounts(now, name, counts)));
    }
  }, [draft.subjects]);

  return [draft, setDraft] as const;
}

/** A subject that cannot be read has no questions to offer. */
async function readYearCounts(subject: string) {
  try {
    const counts = await bridge()?.query.getPracticeYearCounts(subject);
    return counts?.filter(({ count }) => count > 0) ?? [];
  } catch {
    return [];
  }
}
