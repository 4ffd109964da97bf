import type { DrawingFigure, DrawingShape, FigureValue } from "#common/learn/figures.ts";
import { Each } from "~/components/each.tsx";
import { arrowHead, type Evaluate, pointsText } from "~/lib/learn/figure-geometry.ts";
import type { DrawnProps } from "./drawn-props.ts";
import { fillInk, lineInk } from "./inks.ts";

/** A picture of simple shapes, which can depend on the sliders. */
export const Drawing = ({ figure, values, evaluate }: DrawnProps<DrawingFigure>) => (
  <Each of={figure.shapes}>{(shape) => <Shape shape={shape} at={(value) => evaluate(value, values)} />}</Each>
);

function Shape({ shape, at }: { shape: DrawingShape; at: Evaluate }) {
  const stroke = lineInk(shape.ink);
  switch (shape.s) {
    case "line": {
      const { w = 2, arrow } = shape;
      const ends = placed({ x1: shape.x1, y1: shape.y1, x2: shape.x2, y2: shape.y2 }, at);
      if (!ends) return null;
      const head = arrow && pointsText(arrowHead([ends.x1, ends.y1], [ends.x2, ends.y2]));
      return (
        <g fill="none" stroke={stroke} strokeWidth={w} strokeLinecap="round" strokeLinejoin="round">
          <line {...ends} strokeDasharray={dashesOf(shape, Object.values(ends))} />
          {head && <polyline points={head} />}
        </g>
      );
    }
    case "circle": {
      const place = placed({ cx: shape.x, cy: shape.y, r: shape.r }, at);
      return place && <circle {...place} {...lookOf(shape, Object.values(place))} />;
    }
    case "rect": {
      const place = placed({ x: shape.x, y: shape.y, width: shape.w, height: shape.h }, at);
      return place && <rect {...place} rx={shape.r} {...lookOf(shape, Object.values(place))} />;
    }
    case "path": {
      const numbers = shape.d.match(/[\d.]+(e\d+)?/gi) ?? [];
      return <path d={shape.d} {...lookOf(shape, numbers.map(Number))} />;
    }
    case "text": {
      const { t, size = 14, bold, anchor = "start" } = shape;
      const place = placed({ x: shape.x, y: shape.y }, at);
      return (
        place && (
          <text {...place} fill={stroke} fontSize={size} fontWeight={bold ? 700 : 500} textAnchor={anchor}>
            {t}
          </text>
        )
      );
    }
    default:
      return null;
  }
}

/** Evaluates the coordinates of a shape. Returns null if one can't be drawn, such as infinity at a pole. */
function placed<Name extends string>(named: Record<Name, FigureValue>, at: Evaluate) {
  const places = Object.entries<FigureValue>(named).map(([name, value]) => [name, at(value)] as const);
  if (!places.every(([, value]) => Number.isFinite(value))) return null;
  return Object.fromEntries(places) as Record<Name, number>;
}

type Outlined = Extract<DrawingShape, { s: "circle" | "rect" | "path" }>;

const lookOf = (shape: Outlined, reach: number[]) => ({
  stroke: lineInk(shape.ink),
  strokeWidth: shape.sw ?? 2,
  fill: fillInk(shape.fill),
  strokeDasharray: dashesOf(shape, reach),
});

/** Longer lines aren't dashed: drawing their dashes would block the page for seconds. */
const LONGEST_DASHED = 10_000;

function dashesOf({ dashed }: DrawingShape, reach: number[]) {
  const length = reach.reduce((sum, value) => sum + Math.abs(value), 0);
  return dashed && length < LONGEST_DASHED ? "6 5" : undefined;
}
