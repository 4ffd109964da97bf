import { useQuery } from "@tanstack/react-query";
import { cachedSubjectCatalog, loadSubjectCatalog } from "./catalog.ts";

/** What the server offers: as last known at first, then as it says now, or what stands in for its answer. */
export const useServerCatalog = () =>
  useQuery({
    queryKey: ["server-catalog"],
    queryFn: loadSubjectCatalog,
    initialData: cachedSubjectCatalog,
    staleTime: 0,
  });
