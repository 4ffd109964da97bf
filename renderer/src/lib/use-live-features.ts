import { useQuery } from "@tanstack/react-query";
import { cachedFlags, learningLive, refreshFlags, syllabusLive } from "./flags.ts";

/** Whether lessons, notes and cards are open to students; it may change while the screen stands. */
export const useLearningLive = () => learningLive(useLatestFlags());

/** The same for what is arranged by the topics of the syllabus. */
export const useSyllabusLive = () => syllabusLive(useLatestFlags());

/** As they are stored at first, then as the server has them now. */
const useLatestFlags = () =>
  useQuery({
    queryKey: ["feature-flags"],
    queryFn: () => refreshFlags(),
    initialData: cachedFlags,
    staleTime: 0,
    gcTime: 0,
  }).data;
