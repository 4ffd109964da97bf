import { useQuery } from "@tanstack/react-query";
import { cachedSubjectCatalog, loadSubjectCatalog } from "./catalog.ts";

/** The cached catalog first, then the server's. */
export const useServerCatalog = () =>
  useQuery({
    queryKey: ["server-catalog"],
    queryFn: loadSubjectCatalog,
    initialData: cachedSubjectCatalog,
    staleTime: 0,
  });
