import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { getPrepScore } from "./prep-score.ts";

/** Nothing until the learning log has been read; it is read again for each screen that shows the score. */
export const usePrepScore = (subjects: string[]) =>
  useQuery({
    queryKey: ["prep-score", subjects],
    queryFn: () => getPrepScore(subjects),
    staleTime: 0,
    gcTime: 0,
    placeholderData: keepPreviousData,
  }).data;
