import { type InfiniteData, useInfiniteQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { fetchNotifications, type NotificationPage } from "./notifications.ts";

type Pages = InfiniteData<NotificationPage>;

const INBOX = ["inbox"];

/** Returns the notifications, newest first. They are dropped when the inbox closes, and loaded again next time. */
export function useInbox(isOpen: boolean) {
  const cache = useQueryClient();
  const { data, isError, refetch, hasNextPage, fetchNextPage } = useInfiniteQuery({
    queryKey: INBOX,
    queryFn: ({ pageParam }) => fetchNotifications(pageParam),
    initialPageParam: null as string | null,
    getNextPageParam: ({ hasMore, cursor }) => (hasMore ? cursor : null),
    enabled: isOpen,
    retry: false,
  });
  useEffect(() => {
    if (isOpen) return () => cache.removeQueries({ queryKey: INBOX });
  }, [isOpen, cache]);

  return {
    notifications: data?.pages.flatMap(({ notifications }) => notifications),
    hasFailed: isError,
    load: refetch,
    loadOlder: hasNextPage ? fetchNextPage : null,
    markRead: (ids: string[]) => cache.setQueryData<Pages>(INBOX, (known) => known && withRead(known, ids)),
  };
}

const withRead = ({ pages, pageParams }: Pages, ids: string[]): Pages => ({
  pageParams,
  pages: pages.map((page) => ({
    ...page,
    notifications: page.notifications.map((one) => (ids.includes(one.id) ? { ...one, read: true } : one)),
  })),
});
