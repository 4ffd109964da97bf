import { useQuery } from "@tanstack/react-query";
import { getCoverageSummary } from "./syllabus-coverage.ts";

/** How much of each syllabus is covered, least first; nothing until it is known. */
export const useCoverageSummary = (subjects: string[]) =>
  useQuery({
    queryKey: ["syllabus-coverage", subjects],
    queryFn: () => getCoverageSummary(subjects),
    staleTime: 0,
  }).data;
