import { useEffect, useState } from "react";
import { events } from "../events.ts";
import { completeHomeData, type HomeData, readHomeData } from "./home-data.ts";

/**
 * Null for the first frame, which shows that the page is there; then complete in two steps. Gathered again when
 * tests come back or arrive: after a power cut, home must lead to the test that was running.
 */
export function useHomeData() {
  const [data, setData] = useState<HomeData | null>(null);
  useEffect(() => {
    let latest: HomeData | null = null;
    const gather = () => {
      const local = readHomeData();
      latest = local;
      // What is complete already stays until the next one is.
      setData((shown) => shown ?? local);
      void completeHomeData(local).then((complete) => latest === local && setData(complete));
    };
    gather();
    const stopListening = events.historyUpdated.on(gather);
    return () => {
      latest = null;
      stopListening();
    };
  }, []);
  return data;
}
