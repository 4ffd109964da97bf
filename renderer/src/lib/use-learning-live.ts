import { useEffect, useState } from "react";
import { learningLive, refreshFlags } from "./flags.ts";

/** Whether lessons, notes and cards are open to students; it may change while the screen stands. */
export function useLearningLive() {
  const [isLive, setIsLive] = useState(learningLive);
  useEffect(() => {
    let isShown = true;
    void refreshFlags().then((flags) => isShown && setIsLive(learningLive(flags)));
    return () => {
      isShown = false;
    };
  }, []);
  return isLive;
}
