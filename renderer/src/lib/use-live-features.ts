import { useEffect, useState } from "react";
import { type FeatureFlags, learningLive, refreshFlags, syllabusLive } from "./flags.ts";

/** Whether lessons, notes and cards are open to students; it may change while the screen stands. */
export const useLearningLive = () => useLatest(learningLive);

/** The same for what is arranged by the topics of the syllabus. */
export const useSyllabusLive = () => useLatest(syllabusLive);

function useLatest(isLiveIn: (flags?: FeatureFlags) => boolean) {
  const [isLive, setIsLive] = useState(() => isLiveIn());
  useEffect(() => {
    let isShown = true;
    void refreshFlags().then((flags) => isShown && setIsLive(isLiveIn(flags)));
    return () => {
      isShown = false;
    };
  }, [isLiveIn]);
  return isLive;
}
