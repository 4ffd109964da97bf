import { useLayoutEffect } from "react";

/** The splash stands in index.html, where it is painted before any script has run. It shows while this is mounted. */
export function BootSplash() {
  useLayoutEffect(() => {
    const splash = document.getElementById("boot-splash");
    splash?.removeAttribute("hidden");
    return () => splash?.setAttribute("hidden", "");
  }, []);
  return null;
}
