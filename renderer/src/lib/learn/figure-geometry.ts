import { compileExpression, type Expression, type Variables } from "#common/learn/expression.ts";
import type { Figure, FigureParam, FigureValue, GraphCurve, GraphFigure } from "#common/learn/figures.ts";

/** Coordinates in a picture, from its upper left corner. */
export type Place = [x: number, y: number];

export type Evaluate = (source: FigureValue) => number;

const SAMPLES = 160;
/** How far beyond the window a curve is still drawn, as a fraction of the window's height. */
const MARGIN = 0.02;
/** Tolerance for rounding errors, which could otherwise drop the last tick. */
const SLIP = 1e-9;
/** Ten times the size of the largest figure in the lessons. */
const LONGEST_FIGURE = 20_000;
const MAX_TICKS = 60;

/** Throws if a figure is too large to redraw while a slider moves. Figures are downloaded, so any size may arrive. */
export function ensureDrawable(figure: Figure) {
  if (JSON.stringify(figure).length > LONGEST_FIGURE) throw new Error("The figure is too large to be drawn.");
}

export const initialValues = (params: readonly FigureParam[] = []): Variables =>
  Object.fromEntries(params.map(({ id, initial }) => [id, initial]));

/** Returns a function that evaluates an expression for given slider values. Each expression is compiled once. */
export function expressionReader(names: readonly string[]) {
  const known = new Map<FigureValue, Expression>();
  return (source: FigureValue, variables: Variables) => {
    const expression = known.get(source) ?? compileExpression(source, names);
    known.set(source, expression);
    return expression(variables);
  };
}

/** Writes a number with a real minus sign instead of a hyphen. */
export const numberText = (value: number) => String(value).replaceAll("-", "−");

/** Fills the values of the expressions in braces into the readout's sentence. */
export const readoutText = (readout: string, evaluate: Evaluate) =>
  readout.replace(/\{([^}]+)\}/g, (_, source: string) => {
    const value = evaluate(source);
    return Number.isFinite(value) ? numberText(Number(value.toFixed(3))) : "—";
  });

/** Returns about six round numbers for an axis. */
export function axisTicks([min, max]: [number, number]) {
  const least = (max - min) / 6;
  const magnitude = 10 ** Math.floor(Math.log10(least));
  const step = [1, 2, 5, 10].map((times) => times * magnitude).find((step) => step >= least) ?? Number.NaN;
  return ticksFrom(step * Math.ceil(min / step), max, step);
}

export function ticksFrom(first: number, max: number, step: number) {
  const count = Math.floor((max + SLIP - first) / step) + 1;
  if (!(count >= 0 && count <= MAX_TICKS)) throw new Error("The figure's scale can't be drawn.");
  return Array.from({ length: count }, (_, at) => Number((first + at * step).toFixed(6)));
}

/** The plot area of a graph, inside a picture of 360 by 260. */
export const PLOT = { left: 38, right: 348, top: 14, bottom: 224 };

/** Returns functions that turn a graph's coordinates into positions in the picture. */
export function plotOf({ x: [minX, maxX], y: [minY, maxY] }: Pick<GraphFigure, "x" | "y">) {
  const across = (x: number) => PLOT.left + ((x - minX) / (maxX - minX)) * (PLOT.right - PLOT.left);
  const down = (y: number) => PLOT.bottom - ((y - minY) / (maxY - minY)) * (PLOT.bottom - PLOT.top);
  const within = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);
  /** Position of each axis, on the nearer edge if 0 lies outside the window. */
  const axes = { x: across(within(0, minX, maxX)), y: down(within(0, minY, maxY)) };
  return { across, down, axes };
}

/** Splits a curve into its visible pieces: it may leave the window or have a pole. */
export function curvePieces(
  { from, to }: Pick<GraphCurve, "from" | "to">,
  { x, y }: Pick<GraphFigure, "x" | "y">,
  valueAt: (x: number) => number,
): Place[][] {
  const [start, end] = [from ?? x[0], to ?? x[1]];
  const margin = (y[1] - y[0]) * MARGIN;
  const pieces: Place[][] = [[]];
  for (let sample = 0; sample <= SAMPLES; sample += 1) {
    const at = start + ((end - start) * sample) / SAMPLES;
    const value = valueAt(at);
    if (value >= y[0] - margin && value <= y[1] + margin) pieces.at(-1)?.push([at, value]);
    else if (pieces.at(-1)?.length) pieces.push([]);
  }
  return pieces.filter((piece) => piece.length > 0);
}

const HEAD = { length: 10, angle: 0.45 };

/** Returns the head of an arrow as a line of three points. */
export function arrowHead([x1, y1]: Place, [x2, y2]: Place): Place[] {
  const direction = Math.atan2(y2 - y1, x2 - x1);
  const end = (turn: number): Place => [
    x2 - HEAD.length * Math.cos(direction + turn),
    y2 - HEAD.length * Math.sin(direction + turn),
  ];
  return [end(HEAD.angle), [x2, y2], end(-HEAD.angle)];
}

/** Formats points for the `points` attribute of an SVG line. */
export const pointsText = (places: Place[]) =>
  places.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(" ");
