import { useCallback, useEffect, useState } from "react";
import { type LearnHomeData, loadLearnHome } from "./learn-home.ts";

interface LearnHome {
  data: LearnHomeData | null;
  /** "stale": the server can't be reached, and what is stored is shown. */
  status: "loading" | "ready" | "stale" | "error";
}

/** `minutes` is how long today's session may be. */
export function useLearnHome(minutes = 20) {
  const [home, setHome] = useState<LearnHome>({ data: null, status: "loading" });
  const [attempt, setAttempt] = useState(0);
  const reload = useCallback(() => setAttempt((before) => before + 1), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads anew.
  useEffect(() => {
    let isShown = true;
    const show = (data: LearnHomeData) => {
      if (isShown) setHome({ data, status: "ready" });
    };
    loadLearnHome(minutes, show).catch(() => {
      if (isShown) setHome(({ data }) => ({ data, status: data ? "stale" : "error" }));
    });
    return () => {
      isShown = false;
    };
  }, [minutes, attempt]);
  return { ...home, reload };
}
