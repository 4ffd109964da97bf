import { useEffect, useMemo, useRef, useState } from "react";
import { highlightMatches, isQuery } from "./find-in-note.ts";

/** Ctrl+F in a note: the note's HTML with what was found, and the state of the bar that asks for it. */
export function useFindInNote(html: string) {
  const field = useRef<HTMLInputElement>(null);
  const [isOpen, setOpen] = useState(false);
  const [query, setQuery] = useState("");
  const found = useMemo(() => highlightMatches(html, isOpen ? query : ""), [html, isOpen, query]);

  const open = () => {
    setOpen(true);
    // The field stands there only by then.
    requestAnimationFrame(() => field.current?.focus());
  };
  const close = () => {
    setOpen(false);
    setQuery("");
  };

  useEffect(() => {
    const onKey = (press: KeyboardEvent) => {
      // The window has prevented the browser's own search by then.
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
    /** Nothing while there is too little to look for. */
    count: isQuery(query) ? found.count : null,
    toggle: () => (isOpen ? setOpen(false) : open()),
    close,
  };
}

export type Find = ReturnType<typeof useFindInNote>;
