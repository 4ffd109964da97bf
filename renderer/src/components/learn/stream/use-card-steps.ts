import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";

type Direction = 1 | -1;

/** Wheel events with shorter pauses belong to one turn or swipe. */
const ONE_TURN_MS = 150;

/** Moves through a feed one card at a time, starting with `start`. Each card is as high as the feed. */
export function useCardSteps(start: number) {
  const [feed, setFeed] = useState<HTMLElement | null>(null);
  /** Index of the visible card. */
  const [place, setPlace] = useState(0);
  /** Index of the card to which the feed is scrolling, so that two quick key presses move two cards. */
  const goal = useRef<number>(null);
  const lastWheel = useRef(Number.NEGATIVE_INFINITY);

  function step(by: Direction) {
    if (!feed) return;
    const next = Math.min(Math.max(0, (goal.current ?? placeOf(feed)) + by), feed.children.length - 1);
    goTo(feed, next);
    return feed.children[next];
  }
  function goTo(feed: HTMLElement, next: number) {
    const { offsetTop: top } = feed.children[next] as HTMLElement;
    const isThere = Math.abs(feed.scrollTop - top) <= 1;
    goal.current = isThere ? null : next;
    feed.scrollTo({ top });
  }
  /** Moves the focus, too: the next key would otherwise press a button that is out of sight. */
  function turn(by: Direction) {
    const card = step(by);
    if (card instanceof HTMLElement) card.focus({ preventScroll: true });
  }
  /** Scrolls the rest of a long card into view before moving on. */
  function readOn(by: Direction) {
    const halves = feed?.children[goal.current ?? placeOf(feed)]?.querySelectorAll(HALF) ?? [];
    const long = [...halves].find((half) => goesOn(half, by));
    if (long) long.scrollBy({ top: by * long.clientHeight * 0.8 });
    else turn(by);
  }
  usePageKeys({
    ArrowDown: () => readOn(1),
    PageDown: () => readOn(1),
    " ": ({ shiftKey }) => readOn(shiftKey ? -1 : 1),
    j: () => turn(1),
    ArrowUp: () => readOn(-1),
    PageUp: () => readOn(-1),
    k: () => turn(-1),
  });

  const onWheel = useEffectEvent((wheel: WheelEvent) => {
    const isSameTurn = wheel.timeStamp - lastWheel.current < ONE_TURN_MS;
    lastWheel.current = wheel.timeStamp;
    const by = wheel.deltaY > 0 ? 1 : -1;
    const half = wheel.target instanceof Element && wheel.target.closest(HALF);
    if (wheel.ctrlKey || wheel.deltaY === 0 || (half && goesOn(half, by))) return;
    // The browser's own scrolling would snap back after a short turn and skip cards after a long one.
    wheel.preventDefault();
    if (!isSameTurn) step(by);
  });
  useEffect(() => {
    if (!feed) return;
    const follow = (wheel: WheelEvent) => onWheel(wheel);
    feed.addEventListener("wheel", follow, { passive: false });
    return () => feed.removeEventListener("wheel", follow);
  }, [feed]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a later change of `start` must not scroll the feed
  useLayoutEffect(() => {
    feed?.children[start]?.scrollIntoView({ behavior: "instant" });
    setPlace(start);
  }, [feed]);

  return {
    place,
    step,
    feedProps: {
      ref: useCallback((element: HTMLElement | null) => {
        setFeed(element);
        goal.current = null;
      }, []),
      onScroll: () => feed && setPlace(placeOf(feed)),
      // The target or the window's height may have changed during the animation.
      onScrollEnd: () => feed && goTo(feed, goal.current ?? placeOf(feed)),
    },
  };
}

const HALF = ".stream-half";

const placeOf = (feed: HTMLElement) => Math.round(feed.scrollTop / Math.max(1, feed.clientHeight));

const goesOn = ({ scrollTop, clientHeight, scrollHeight }: Element, by: Direction) =>
  by === 1 ? scrollTop + clientHeight < scrollHeight - 1 : scrollTop > 0;
