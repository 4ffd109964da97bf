import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import type { CircleFeedPage } from "#common/api/circle-records.ts";
import { circleApi } from "./circle-api.ts";
import { CIRCLE, readWithLaterChanges } from "./circle-cache.ts";
import { type Feed, feedBegunAnew, grown } from "./feed.ts";

interface Options<Data> {
  enabled?: boolean;
  /** What this computer has kept, until the server answers. */
  initialData?: () => Data | undefined;
  /** Called with each answer of the server. */
  onAnswer?: (data: Data) => void;
  gcTime?: number;
}

/**
 * Something that a screen of Circle shows. It is asked for each time the screen opens, and again after a lost
 * connection, when nobody knows what the server has made of the last press.
 */
export const useCircle = <Data>(
  name: readonly unknown[],
  read: () => Promise<Data>,
  { onAnswer, ...options }: Options<Data> = {},
) =>
  useQuery({
    queryKey: [CIRCLE, ...name],
    async queryFn() {
      const data = await readWithLaterChanges(read);
      onAnswer?.(data);
      return data;
    },
    staleTime: 0,
    retry: false,
    refetchOnReconnect: true,
    refetchOnWindowFocus: ({ state }) => state.isInvalidated,
    initialDataUpdatedAt: 0,
    ...options,
  });

export const useHubs = () => useCircle(["hubs"], circleApi.fetchHubs);

/** Students come back from a long conversation to where they were in the list. */
const FEED_KEPT_MS = 60 * 60_000;

/** A list of posts that grows by a page at a time. `fetchPage` gives the first one when it is handed nothing. */
export function useFeed(
  name: readonly unknown[],
  fetchPage: (after?: string) => Promise<CircleFeedPage>,
  options?: Options<Feed>,
) {
  const cache = useQueryClient();
  const key = feedKey(name);
  const feed = useCircle<Feed>(
    ["feed", ...name],
    async () => feedBegunAnew(await fetchPage(), cache.getQueryData(key)),
    { gcTime: FEED_KEPT_MS, ...options },
  );
  const [isGrowing, setGrowing] = useState(false);
  const next = feed.data?.next;

  async function showMore(after: string) {
    setGrowing(true);
    const more = await fetchPage(after).catch(() => null);
    if (more) cache.setQueryData<Feed>(key, (known) => known && grown(known, after, more));
    setGrowing(false);
  }
  return { ...feed, isGrowing, showMore: next ? () => void (isGrowing || showMore(next)) : null };
}

export const feedKey = (name: readonly unknown[]) => [CIRCLE, "feed", ...name];
