import { useEffect, useState } from "react";
import { completeHomeData, type HomeData, readHomeData } from "./home-data.ts";

/** Null for the first frame, which shows that the page is there; then complete in two steps. */
export function useHomeData() {
  const [data, setData] = useState<HomeData | null>(null);
  useEffect(() => {
    let isShown = true;
    const local = readHomeData();
    setData(local);
    void completeHomeData(local).then((complete) => isShown && setData(complete));
    return () => {
      isShown = false;
    };
  }, []);
  return data;
}
