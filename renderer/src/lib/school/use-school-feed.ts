import { useQuery } from "@tanstack/react-query";
import { cachedSchoolFeed, syncSchoolFeed } from "./school-feed.ts";

/** The cached feed first, then the server's. */
export const useSchoolFeed = () =>
  useQuery({
    queryKey: ["school-feed"],
    queryFn: syncSchoolFeed,
    initialData: cachedSchoolFeed,
    // So that `dataUpdatedAt` is the time of the server's last answer.
    initialDataUpdatedAt: 0,
    staleTime: 0,
  });
