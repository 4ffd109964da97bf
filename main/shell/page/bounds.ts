import type { Rect } from "../interface.ts";
import type { PageMessage } from "../wire.ts";

const MOVE_CHECK_MS = 500;

/** Says where the window is. Nothing tells a page that its window was moved, so it looks from time to time. */
export function reportBounds(post: (message: PageMessage) => void) {
  let last = "";
  const report = () => {
    const bounds: Rect = { x: screenX, y: screenY, width: outerWidth, height: outerHeight };
    // A minimised window keeps its place, and only its page's visibility changes.
    const seen = JSON.stringify([bounds, document.visibilityState]);
    if (seen === last) return;
    last = seen;
    post({ kind: "bounds", bounds });
  };
  addEventListener("resize", report);
  addEventListener("visibilitychange", report);
  addEventListener("pagehide", report);
  setInterval(report, MOVE_CHECK_MS);
}
