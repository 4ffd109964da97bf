import type { Rect } from "../interface.ts";
import type { PageMessage } from "../wire.ts";

const MOVE_CHECK_MS = 500;

/** Reports the window's bounds. There is no event for a moved window, so it polls. */
export function reportBounds(post: (message: PageMessage) => void) {
  let last = "";
  const report = () => {
    const bounds: Rect = { x: screenX, y: screenY, width: outerWidth, height: outerHeight };
    if (JSON.stringify(bounds) === last) return;
    last = JSON.stringify(bounds);
    post({ kind: "bounds", bounds });
  };
  addEventListener("resize", report);
  addEventListener("pagehide", report);
  setInterval(report, MOVE_CHECK_MS);
}
