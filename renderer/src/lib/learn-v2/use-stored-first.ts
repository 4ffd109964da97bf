import { useCallback, useEffect, useState } from "react";

interface Loaded<Data> {
  /** What the data belongs to. */
  name: string;
  data: Data | null;
  /** "stale": the server can't be reached, and what is stored is shown. */
  status: "loading" | "ready" | "stale" | "error";
}

/**
 * Content that is shown as it is stored on this computer, and again when the server has added to it. `load` may
 * show it any number of times, and fails when the server can't be reached. Another `name` loads anew.
 */
export function useStoredFirst<Data>(name: string, load: (show: (data: Data) => void) => Promise<void>) {
  const nothingYet: Loaded<Data> = { name, data: null, status: "loading" };
  const [loaded, setLoaded] = useState(nothingYet);
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each name and each attempt loads anew
  useEffect(() => {
    let isShown = true;
    const show = (data: Data) => {
      if (isShown) setLoaded({ name, data, status: "ready" });
    };
    load(show).catch(() => {
      if (!isShown) return;
      setLoaded((before) => {
        const data = before.name === name ? before.data : null;
        return { name, data, status: data ? "stale" : "error" };
      });
    });
    return () => {
      isShown = false;
    };
  }, [name, attempt]);

  const reload = useCallback(() => {
    setLoaded((before) => (before.data ? before : { ...before, status: "loading" }));
    setAttempt((before) => before + 1);
  }, []);
  // The address changes before the effect has run.
  const { data, status } = loaded.name === name ? loaded : nothingYet;
  return { data, status, reload };
}
