import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import type { CircleFeedPage } from "#common/api/circle-records.ts";
import { circleApi } from "./circle-api.ts";
import { CIRCLE } from "./circle-cache.ts";

interface Options<Data> {
  enabled?: boolean;
  /** What this computer has kept, until the server answers. */
  initialData?: () => Data | undefined;
}

/**
 * Something that a screen of Circle shows. It is asked for each time the screen opens, and again after a lost
 * connection, when nobody knows what the server has made of the last press.
 */
export const useCircle = <Data>(
  name: readonly unknown[],
  read: () => Promise<Data>,
  options: Options<Data> = {},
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

export const useHubs = () => useCircle(["hubs"], circleApi.fetchHubs);

/** A list of posts that grows by a page at a time. `fetchPage` gives the first one when it is handed nothing. */
export function useFeed(
  name: readonly unknown[],
  fetchPage: (after?: string) => Promise<CircleFeedPage>,
  options?: Options<CircleFeedPage>,
) {
  const cache = useQueryClient();
  const feed = useCircle(["feed", ...name], () => fetchPage(), options);
  const [isGrowing, setGrowing] = useState(false);
  const next = feed.data?.next;

  async function showMore(after: string) {
    setGrowing(true);
    const more = await fetchPage(after).catch(() => null);
    if (more) {
      cache.setQueryData<CircleFeedPage>(
        [CIRCLE, "feed", ...name],
        (known) => known && grown(known, after, more),
      );
    }
    setGrowing(false);
  }
  return { ...feed, isGrowing, showMore: next ? () => void (isGrowing || showMore(next)) : null };
}

/** Posts move down while others are written, so a page may begin with some that are there already. */
function grown(known: CircleFeedPage, after: string, more: CircleFeedPage): CircleFeedPage {
  // Read anew in the meantime: the page would not join on to it.
  if (known.next !== after) return known;
  const ids = new Set(known.posts.map(({ id }) => id));
  return { posts: [...known.posts, ...more.posts.filter(({ id }) => !ids.has(id))], next: more.next };
}
