import { useQuery } from "@tanstack/react-query";
import { type CoverageSummary, getCoverageSummary } from "./syllabus-coverage.ts";

/** How much of each syllabus is covered, least first; none until it is known. */
export function useCoverageSummary(subjects: string[]) {
  const { data = NONE } = useQuery({
    queryKey: ["syllabus-coverage", subjects],
    queryFn: () => getCoverageSummary(subjects),
    staleTime: 0,
  });
  return data;
}

const NONE: CoverageSummary[] = [];
