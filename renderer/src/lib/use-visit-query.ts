import { type QueryFunction, useQuery } from "@tanstack/react-query";
import { useId } from "react";

/**
 * A query that runs once for each visit of a page, without retries. `of` are its dependencies; when they change, it
 * runs again. A subject's download, which reloads all other queries, doesn't restart it: the student may be in a lesson.
 */
export function useVisitQuery<Answer>(of: (string | null)[], read: QueryFunction<Answer>) {
  // A unique key, as a shared one would show data from before the student's latest work.
  const visit = useId();
  return useQuery({
    queryKey: [visit, ...of],
    queryFn: read,
    staleTime: "static",
    gcTime: 0,
    retry: false,
    // Comparing years of answers with the previous ones takes longer than rendering them.
    structuralSharing: false,
  });
}
