import { useQuery } from "@tanstack/react-query";
import { CIRCLE } from "./circle-cache.ts";

/**
 * Something that a screen of Circle shows. It is asked for each time the screen opens, and again after a lost
 * connection, when nobody knows what the server has made of the last press.
 */
export const useCircle = <Data>(
  name: readonly unknown[],
  read: () => Promise<Data>,
  options: { enabled?: boolean; initialData?: () => Data | undefined } = {},
) =>
  useQuery({
    queryKey: [CIRCLE, ...name],
    queryFn: read,
    staleTime: 0,
    retry: false,
    refetchOnReconnect: true,
    refetchOnWindowFocus: ({ state }) => state.isInvalidated,
    initialDataUpdatedAt: 0,
    ...options,
  });
