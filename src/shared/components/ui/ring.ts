import { type Child, el, svg } from "../../../core/element.ts";

const STROKE = 8;

/** A ring chart with content inside. `share` is from 0 to 1. */
export function ring(size: number, share: number, ...inside: Child[]) {
  const middle = size / 2;
  const radius = (size - STROKE) / 2;
  const length = 2 * Math.PI * radius;
  const circle = { cx: middle, cy: middle, r: radius };
  return el(
    "div",
    { className: "ring" },
    svg(
      "svg",
      { width: size, height: size, "aria-hidden": "true" },
      svg("circle", circle),
      // A stroke with round ends is visible even if its length is 0.
      share > 0 &&
        svg("circle", { ...circle, "stroke-dasharray": length, "stroke-dashoffset": length * (1 - share) }),
    ),
    ...inside,
  );
}
