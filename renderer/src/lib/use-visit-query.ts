import { type QueryFunction, useQuery } from "@tanstack/react-query";
import { useId } from "react";

/**
 * A query for one visit of a screen: it runs once when the screen opens, and anew at the next visit. `of` holds
 * what `read` depends on; when that changes, the screen loads again. A failed `read` is not retried.
 */
export function useVisitQuery<Answer>(of: (string | null)[], read: QueryFunction<Answer>) {
  // A key that two visits share would show the answer from before the student's latest work.
  const visit = useId();
  return useQuery({
    queryKey: [visit, ...of],
    queryFn: read,
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
    retry: false,
    // Comparing years of answers with the ones before takes longer than drawing them.
    structuralSharing: false,
  });
}
