import { useEffect } from "react";

/** Sets the window's title while the component is mounted. */
export function useWindowTitle(title: string) {
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => {
      document.title = before;
    };
  }, [title]);
}
