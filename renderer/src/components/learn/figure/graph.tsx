import { useMemo } from "react";
import type { GraphCurve, GraphFigure, GraphPoint } from "#common/learn/figures.ts";
import { Each } from "~/components/each.tsx";
import {
  axisTicks,
  curvePieces,
  numberText,
  PLOT,
  type Place,
  plotOf,
  pointsText,
} from "~/lib/learn/figure-geometry.ts";
import type { DrawnProps } from "./drawn-props.ts";
import { fillInk, lineInk } from "./inks.ts";

type Plot = ReturnType<typeof plotOf>;

export const GRAPH_SIZE = { w: 360, h: 260 };

/** Functions as curves with points, over a grid. */
export function Graph({ figure, values, evaluate }: DrawnProps<GraphFigure>) {
  const { curves, points, xLabel, yLabel } = figure;
  const plot = useMemo(() => plotOf(figure), [figure]);
  return (
    <g className="measured">
      <Grid figure={figure} plot={plot} />
      {xLabel && (
        <text x={193} y={256} fill={lineInk("muted")} textAnchor="middle">
          {xLabel}
        </text>
      )}
      {yLabel && (
        <text x={PLOT.left} y={10} fill={lineInk("muted")}>
          {yLabel}
        </text>
      )}
      <Each of={curves}>
        {(curve) => <Curve curve={curve} figure={figure} plot={plot} values={values} evaluate={evaluate} />}
      </Each>
      <Each of={points}>
        {(point) => (
          <Point
            point={point}
            x={plot.across(evaluate(point.x, values))}
            y={plot.down(evaluate(point.y, values))}
          />
        )}
      </Each>
    </g>
  );
}

function Grid({ figure, plot: { across, down, axes } }: { figure: GraphFigure; plot: Plot }) {
  const { left, right, top, bottom } = PLOT;
  return (
    <>
      <Each of={axisTicks(figure.x)}>
        {(tick) => (
          <>
            <line x1={across(tick)} x2={across(tick)} y1={top} y2={bottom} stroke={lineInk("soft")} />
            <text x={across(tick)} y={240} className="tick" textAnchor="middle">
              {numberText(tick)}
            </text>
          </>
        )}
      </Each>
      <Each of={axisTicks(figure.y)}>
        {(tick) => (
          <>
            <line x1={left} x2={right} y1={down(tick)} y2={down(tick)} stroke={lineInk("soft")} />
            <text x={31} y={down(tick) + 4} className="tick" textAnchor="end">
              {numberText(tick)}
            </text>
          </>
        )}
      </Each>
      <g stroke={lineInk("muted")} strokeWidth={1.5}>
        <line x1={left} x2={right} y1={axes.y} y2={axes.y} />
        <line x1={axes.x} x2={axes.x} y1={top} y2={bottom} />
      </g>
    </>
  );
}

interface CurveProps extends DrawnProps<GraphFigure> {
  curve: GraphCurve;
  plot: Plot;
}

function Curve({ curve, figure, plot, values, evaluate }: CurveProps) {
  const pieces = useMemo(() => {
    const valueAt = (x: number) => evaluate(curve.expr, { ...values, x });
    const onPaper = ([x, y]: Place): Place => [plot.across(x), plot.down(y)];
    return curvePieces(curve, figure, valueAt).map((piece) => pointsText(piece.map(onPaper)));
  }, [curve, figure, plot, values, evaluate]);
  return (
    <Each of={pieces}>
      {(points) => (
        <polyline
          points={points}
          fill="none"
          stroke={lineInk(curve.ink ?? "primary")}
          strokeWidth={2.5}
          strokeLinejoin="round"
          strokeDasharray={curve.dashed ? "6 5" : undefined}
        />
      )}
    </Each>
  );
}

function Point({ point: { label, ink = "accent" }, x, y }: { point: GraphPoint; x: number; y: number }) {
  if (!Number.isFinite(x + y)) return null;
  return (
    <>
      <circle cx={x} cy={y} r={6} fill={fillInk(ink)} stroke={lineInk("surface")} strokeWidth={2} />
      {label && (
        <text x={x + 9} y={y - 8} fill={lineInk("ink")}>
          {label}
        </text>
      )}
    </>
  );
}
