import type { DrawingFigure, DrawingShape, FigureValue } from "#common/learn/figures.ts";
import { Each } from "~/components/each.tsx";
import { arrowHead, type Evaluate, pointsText } from "~/lib/learn-v2/figure-geometry.ts";
import type { DrawnProps } from "./figure-view.tsx";
import { fillInk, lineInk } from "./inks.ts";

/** A picture of simple shapes, some of which move with the sliders. */
export const Drawing = ({ figure, values, evaluate }: DrawnProps<DrawingFigure>) => (
  <Each of={figure.shapes}>{(shape) => <Shape shape={shape} at={(value) => evaluate(value, values)} />}</Each>
);

/** Beyond this a dashed line has more dashes than any picture shows, and takes the page its time. */
const FAR = 100_000;

function Shape({ shape, at }: { shape: DrawingShape; at: Evaluate }) {
  const stroke = lineInk(shape.ink);
  const dashes = shape.dashed ? "6 5" : undefined;
  /** Nothing when one of them is no number that can be drawn: at a pole the shape is out of sight. */
  const placed = <Names extends string>(named: Record<Names, FigureValue>) => {
    const places = Object.entries<FigureValue>(named).map(([name, value]) => [name, at(value)] as const);
    const isInSight = places.every(([, value]) => Math.abs(value) < FAR);
    return isInSight ? (Object.fromEntries(places) as Record<Names, number>) : undefined;
  };

  if (shape.s === "line") {
    const { x1, y1, x2, y2, w = 2, arrow } = shape;
    const ends = placed({ x1, y1, x2, y2 });
    if (!ends) return null;
    const head = arrow && pointsText(arrowHead([ends.x1, ends.y1], [ends.x2, ends.y2]));
    return (
      <g fill="none" stroke={stroke} strokeWidth={w} strokeLinecap="round" strokeLinejoin="round">
        <line {...ends} strokeDasharray={dashes} />
        {head && <polyline points={head} />}
      </g>
    );
  }
  if (shape.s === "text") {
    const { t, size = 14, bold, anchor = "start" } = shape;
    const place = placed({ x: shape.x, y: shape.y });
    return (
      place && (
        <text {...place} fill={stroke} fontSize={size} fontWeight={bold ? 700 : 500} textAnchor={anchor}>
          {t}
        </text>
      )
    );
  }

  const look = {
    stroke,
    strokeWidth: "sw" in shape ? shape.sw : 2,
    fill: "fill" in shape ? fillInk(shape.fill) : "none",
    strokeDasharray: dashes,
  };
  if (shape.s === "path") return /\d{6}|e/i.test(shape.d) ? null : <path d={shape.d} {...look} />;
  if (shape.s === "circle") {
    const circle = placed({ cx: shape.x, cy: shape.y, r: shape.r });
    return circle && <circle {...circle} {...look} />;
  }
  if (shape.s === "rect") {
    const rect = placed({ x: shape.x, y: shape.y, width: shape.w, height: shape.h });
    return rect && <rect {...rect} rx={shape.r} {...look} />;
  }
  return null;
}
