import { useEffect, useState } from "react";
import type { ReadingDoc } from "../../../../common/learn/documents.ts";
import { ensureReading } from "./readings.ts";

/** Undefined while it loads, null when it can't be had. */
export function useReading(id: string) {
  const [loaded, setLoaded] = useState<{ id: string; doc: ReadingDoc | null }>();
  useEffect(() => {
    let isWanted = true;
    ensureReading(id)
      .catch(() => null)
      .then((doc) => isWanted && setLoaded({ id, doc }));
    return () => {
      isWanted = false;
    };
  }, [id]);
  return loaded?.id === id ? loaded.doc : undefined;
}
