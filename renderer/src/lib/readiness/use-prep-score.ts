import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { getPrepScore } from "./prep-score.ts";

/** Returns undefined while loading. Each page that shows the score reads the learning log again. */
export const usePrepScore = (subjects: string[]) =>
  useQuery({
    queryKey: ["prep-score", subjects],
    queryFn: () => getPrepScore(subjects),
    staleTime: 0,
    gcTime: 0,
    placeholderData: keepPreviousData,
  }).data;
