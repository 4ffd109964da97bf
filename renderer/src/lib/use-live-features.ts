import { useQuery } from "@tanstack/react-query";
import { cachedFlags, learningLive, refreshFlags, syllabusLive } from "./flags.ts";

/** True if lessons, notes and cards are available; updates while the page is open. */
export const useLearningLive = () => learningLive(useLatestFlags());

/** True if features based on syllabus topics are available. */
export const useSyllabusLive = () => syllabusLive(useLatestFlags());

/** The stored flags first, then the server's. */
const useLatestFlags = () =>
  useQuery({
    queryKey: ["feature-flags"],
    queryFn: () => refreshFlags(),
    initialData: cachedFlags,
    staleTime: 0,
    gcTime: 0,
  }).data;
