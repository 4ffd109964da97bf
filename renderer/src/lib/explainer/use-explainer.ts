import { useEffect, useState } from "react";
import { type FoundExplainer, findExplainer } from "./find-explainer.ts";

/** Nothing while it is looked for. */
export function useExplainer(id: string | null, subject: string | null) {
  const [found, setFound] = useState<FoundExplainer>();
  useEffect(() => {
    let isWanted = true;
    void findExplainer(id, subject).then((found) => isWanted && setFound(found));
    return () => {
      isWanted = false;
    };
  }, [id, subject]);
  return found;
}
