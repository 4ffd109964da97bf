import { useLayoutEffect } from "react";

/**
 * Keeps the splash screen visible while mounted. Its markup is in index.html, so that it appears before any script
 * runs.
 */
export function BootSplash() {
  useLayoutEffect(() => {
    const splash = document.getElementById("boot-splash");
    splash?.removeAttribute("hidden");
    return () => splash?.setAttribute("hidden", "");
  }, []);
  return null;
}
