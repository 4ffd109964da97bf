import { useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useLocation } from "react-router";
import type { CircleFeedPage, FeedTab } from "#common/api/circle-records.ts";
import { useNavigate } from "../navigation/use-navigate.ts";
import { cachedHome, circleApi } from "./circle-api.ts";
import { takeChange } from "./circle-changed.ts";
import { type Feed, feedBegunAnew } from "./feed.ts";
import { circleHref } from "./links.ts";
import { feedKey, useCircle, useFeed } from "./use-circle.ts";

/** The home as this computer has kept it, at once, and then as the server has it. */
export function useCircleHome() {
  const cache = useQueryClient();
  const [openedAt] = useState(Date.now);
  const { data, error, refetch, dataUpdatedAt } = useCircle(["home"], circleApi.fetchHome, {
    initialData: () => cachedHome()?.home,
    onAnswer: ({ feed }) =>
      cache.setQueryData<Feed>(feedKey(["foryou"]), (known) => feedBegunAnew(feed, known)),
  });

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

/**
 * The feed that was chosen. "For you" comes with the home; the others are fetched each time they are chosen. The
 * choice stands in the window's history, where those who come back from a post find it.
 */
export function useHomeFeed(forYou: CircleFeedPage) {
  const cache = useQueryClient();
  const navigate = useNavigate();
  const { state } = useLocation() as { state: { feed?: FeedTab } | null };
  const tab = state?.feed ?? "foryou";
  const feed = useFeed([tab], (after) => circleApi.fetchFeed(tab, after), {
    enabled: tab !== "foryou",
    initialData: () => (tab === "foryou" ? forYou : undefined),
  });

  function choose(chosen: FeedTab) {
    if (chosen !== "foryou") {
      // Whoever asks for a feed begins at its top, so its further pages go.
      cache.setQueryData<Feed>(feedKey([chosen]), (known) => known && { ...known, isGrown: false });
    }
    if (chosen !== tab) {
      navigate(circleHref.home, { replace: true, preventScrollReset: true, state: { feed: chosen } });
    } else if (chosen !== "foryou") void feed.refetch();
  }
  return { ...feed, tab, choose };
}
