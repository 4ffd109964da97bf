import { useQuery, useQueryClient } from "@tanstack/react-query";
import { isSignedIn } from "../session/session.ts";
import { fetchUnreadCount } from "./notifications.ts";

const UNREAD_COUNT = ["unread-count"];
const POLL_MS = 120_000;

/** Returns the number of unread notifications, and a function that subtracts those just read. */
export function useUnreadCount() {
  const cache = useQueryClient();
  const { data: count = 0 } = useQuery({
    queryKey: UNREAD_COUNT,
    queryFn: fetchUnreadCount,
    enabled: isSignedIn(),
    staleTime: 0,
    refetchInterval: POLL_MS,
    refetchIntervalInBackground: true,
    refetchOnWindowFocus: true,
  });
  const markRead = (read: number) =>
    cache.setQueryData<number>(UNREAD_COUNT, (unread = 0) => Math.max(0, unread - read));
  return [count, markRead] as const;
}
