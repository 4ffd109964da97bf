import { useQuery } from "@tanstack/react-query";
import { getCoverageSummary } from "./syllabus-coverage.ts";

/** Returns the coverage of each syllabus, least covered first; undefined while loading. */
export const useCoverageSummary = (subjects: string[]) =>
  useQuery({
    queryKey: ["syllabus-coverage", subjects],
    queryFn: () => getCoverageSummary(subjects),
    staleTime: 0,
  }).data;
