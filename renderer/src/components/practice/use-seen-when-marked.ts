import { useLayoutEffect, useRef } from "react";

/**
 * Scrolls an element with the result of an answer into view, as it may appear below a long question. Not for answers
 * that were marked before.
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
