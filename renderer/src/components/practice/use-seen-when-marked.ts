import { useLayoutEffect, useRef } from "react";

/**
 * For an element that tells how an answer was marked: under a long question it would appear out of sight. One
 * that was marked before stays where it is.
 */
export function useSeenWhenMarked<Shown extends HTMLElement>(isMarked = false) {
  const element = useRef<Shown>(null);
  const wasMarked = useRef(isMarked);
  useLayoutEffect(() => {
    if (isMarked && !wasMarked.current) element.current?.scrollIntoView({ block: "nearest" });
    wasMarked.current = isMarked;
  }, [isMarked]);
  return element;
}
