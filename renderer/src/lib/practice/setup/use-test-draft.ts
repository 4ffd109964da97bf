import { useEffect, useRef, useState } from "react";
import { bridge } from "~/lib/bridge.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { type TestDraft, withYearCounts } from "./test-draft.ts";

/** A draft that learns what the question bank holds for each of its subjects, and again after a download. */
export function useTestDraft(begin: () => TestDraft) {
  const [draft, setDraft] = useState(begin);
  const versions = useStored(stored.contentVersions);
  const asked = useRef({ versions, names: new Set<string>() });

  useEffect(() => {
    if (asked.current.versions !== versions) asked.current = { versions, names: new Set() };
    const { names } = asked.current;
    for (const name of Object.keys(draft.subjects)) {
      if (!bridge()?.query || names.has(name)) continue;
      names.add(name);
      void readYearCounts(name).then((counts) => setDraft((now) => withYearCounts(now, name, counts)));
    }
  }, [draft.subjects, versions]);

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
