import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { highlightMatches, isQuery } from "./find-in-note.ts";
import type { ReadingPosition } from "./use-reading-position.ts";

/**
 * Search in a note (Ctrl+F): returns the HTML with highlighted matches and the state of the search bar. Scrolls the
 * note to the current match.
 */
export function useFindInNote(html: string, { pane, showMatch }: ReadingPosition) {
  const field = useRef<HTMLInputElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [query, setQuery] = useState("");
  const [current, setCurrent] = useState(0);
  const found = useMemo(() => highlightMatches(html, isOpen ? query : ""), [html, isOpen, query]);

  const showCurrent = useEffectEvent(() => {
    const matches = pane.current?.querySelectorAll("mark") ?? [];
    for (const [at, match] of matches.entries()) match.toggleAttribute("data-current", at === current);
    if (matches[current]) showMatch(matches[current]);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another match to show
  useEffect(() => {
    if (found.count > 0) showCurrent();
  }, [found, current]);

  const open = () => {
    setOpen(true);
    // The field is rendered by then.
    requestAnimationFrame(() => field.current?.focus());
  };
  const search = (words: string) => {
    setQuery(words);
    setCurrent(0);
  };
  const close = () => {
    setOpen(false);
    search("");
    // The field disappears. In the text, the arrow keys scroll on from the match.
    pane.current?.focus({ preventScroll: true });
  };

  useEffect(() => {
    const onKey = (press: KeyboardEvent) => {
      // The application's window has already blocked the browser's own search.
      const isFind = (press.ctrlKey || press.metaKey) && press.key.toLowerCase() === "f";
      if (isFind) open();
      else if (press.key === "Escape" && isOpen && !press.defaultPrevented) close();
      else return;
      press.preventDefault();
    };
    window.addEventListener("keydown", onKey);
    return () => window.removeEventListener("keydown", onKey);
  });

  return {
    field,
    isOpen,
    query,
    search,
    /** Goes to the next match, or with -1 to the previous one. After the last match comes the first. */
    step: (by: 1 | -1) => setCurrent((current + by + found.count) % Math.max(1, found.count)),
    html: found.html,
    /** Null while the query is too short. */
    count: isQuery(query) ? found.count : null,
    toggle: () => (isOpen ? setOpen(false) : open()),
    close,
  };
}

export type Find = ReturnType<typeof useFindInNote>;
