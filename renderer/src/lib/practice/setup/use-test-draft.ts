import { useEffect, useRef, useState } from "react";
import { bridge } from "~/lib/bridge.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { type TestDraft, withYearCounts } from "./test-draft.ts";

/** Keeps a draft, and loads the available questions of its subjects, again after each download. */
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

/** Returns an empty list if the subject can't be read. */
async function readYearCounts(subject: string) {
  try {
    const counts = await bridge()?.query.getPracticeYearCounts(subject);
    return counts?.filter(({ count }) => count > 0) ?? [];
  } catch {
    return [];
  }
}
