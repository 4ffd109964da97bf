import { useEffect } from "react";

/** Names the window after what it shows, for as long as it does. */
export function useWindowTitle(title: string) {
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => {
      document.title = before;
    };
  }, [title]);
}
