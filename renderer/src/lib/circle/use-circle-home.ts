import { useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import type { CircleFeedPage, FeedTab } from "#common/api/circle-records.ts";
import { cachedHome, circleApi } from "./circle-api.ts";
import { CIRCLE } from "./circle-cache.ts";
import { takeChange } from "./circle-changed.ts";
import { useCircle, useFeed } from "./use-circle.ts";

/** The home as this computer has kept it, at once, and then as the server has it. */
export function useCircleHome() {
  const cache = useQueryClient();
  const [openedAt] = useState(Date.now);
  const { data, error, refetch, dataUpdatedAt } = useCircle(
    ["home"],
    async () => {
      const home = await circleApi.fetchHome();
      cache.setQueryData<CircleFeedPage>([CIRCLE, "feed", "foryou"], home.feed);
      return home;
    },
    { initialData: () => cachedHome()?.home },
  );

  useEffect(() => {
    // What was changed before is in the answer that is on its way.
    takeChange();
    const onFocus = () => {
      if (takeChange()) void refetch();
    };
    window.addEventListener("focus", onFocus);
    return () => window.removeEventListener("focus", onFocus);
  }, [refetch]);

  return { home: data, error, load: () => void refetch(), isFresh: dataUpdatedAt >= openedAt };
}

/** "For you" comes with the home; the others are fetched each time they are chosen. */
export const useHomeFeed = (tab: FeedTab, forYou: CircleFeedPage) =>
  useFeed([tab], (after) => circleApi.fetchFeed(tab, after), {
    enabled: tab !== "foryou",
    initialData: () => (tab === "foryou" ? forYou : undefined),
  });
