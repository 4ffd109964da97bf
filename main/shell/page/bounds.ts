import type { Rect } from "../interface.ts";
import type { PageMessage } from "../wire.ts";

const MOVE_CHECK_MS = 500;

/** Says where the window is. Nothing tells a page that its window was moved, so it looks from time to time. */
export function reportBounds(post: (message: PageMessage) => void) {
  let last = boundsNow();
  const report = () => {
    const bounds = boundsNow();
    if (isSame(bounds, last)) return;
    last = bounds;
    post({ kind: "bounds", bounds });
  };
  addEventListener("resize", report);
  addEventListener("pagehide", report);
  setInterval(report, MOVE_CHECK_MS);
}

const boundsNow = (): Rect => ({ x: screenX, y: screenY, width: outerWidth, height: outerHeight });

const isSame = (a: Rect, b: Rect) =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
