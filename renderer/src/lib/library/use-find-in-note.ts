import { type RefObject, useEffect, useMemo, useRef, useState } from "react";
import { highlightMatches, isQuery } from "./find-in-note.ts";

/** Search in a note (Ctrl+F): returns the HTML with highlighted matches and the state of the search bar. */
export function useFindInNote(html: string, pane: RefObject<HTMLElement | null>) {
  const field = useRef<HTMLInputElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [query, setQuery] = useState("");
  const found = useMemo(() => highlightMatches(html, isOpen ? query : ""), [html, isOpen, query]);

  const open = () => {
    setOpen(true);
    // The field is rendered by then.
    requestAnimationFrame(() => field.current?.focus());
  };
  const close = () => {
    setOpen(false);
    setQuery("");
    // The field disappears. In the text, the arrow keys scroll.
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
    setQuery,
    html: found.html,
    /** Null while the query is too short. */
    count: isQuery(query) ? found.count : null,
    toggle: () => (isOpen ? setOpen(false) : open()),
    close,
  };
}

export type Find = ReturnType<typeof useFindInNote>;
