import { useQuery } from "@tanstack/react-query";
import { cachedSchoolFeed, syncSchoolFeed } from "./school-feed.ts";

/** As last known at first, then as the server says; without an answer it stays. */
export const useSchoolFeed = () =>
  useQuery({
    queryKey: ["school-feed"],
    queryFn: syncSchoolFeed,
    initialData: cachedSchoolFeed,
    staleTime: 0,
  });
