import { compileExpression, type Expression, type Variables } from "#common/learn/expression.ts";
import type { Figure, FigureParam, FigureValue, GraphCurve, GraphFigure } from "#common/learn/figures.ts";

/** A place in a picture: across from its left edge, down from its top. */
export type Place = [x: number, y: number];

export type Evaluate = (source: FigureValue) => number;

const SAMPLES = 160;
/** How far beyond its window a curve is still drawn, as a part of the window's height. */
const MARGIN = 0.02;
/** A slip in a tick's last digit must not lose the tick. */
const SLIP = 1e-9;
/** Ten times the largest figure of the content, and twice the ticks that can be read. */
const LONGEST_FIGURE = 20_000;
const MOST_TICKS = 60;

/** Figures come from outside; one that is too large to follow the finger is not drawn at all. */
export function ensureDrawable(figure: Figure) {
  if (JSON.stringify(figure).length > LONGEST_FIGURE) throw new Error("The figure is too large to be drawn.");
}

export const initialValues = (params: readonly FigureParam[] = []): Variables =>
  Object.fromEntries(params.map(({ id, initial }) => [id, initial]));

/** Evaluates a figure's expressions at any position of its sliders; each expression is read once only. */
export function expressionReader(names: readonly string[]) {
  const known = new Map<FigureValue, Expression>();
  return (source: FigureValue, variables: Variables) => {
    const expression = known.get(source) ?? compileExpression(source, names);
    known.set(source, expression);
    return expression(variables);
  };
}

/** With a real minus sign. */
export const numberText = (value: number) => String(value).replaceAll("-", "−");

/** The readout's sentence with the values of the expressions in it. */
export const readoutText = (readout: string, evaluate: Evaluate) =>
  readout.replace(/\{([^}]+)\}/g, (_, source: string) => {
    const value = evaluate(source);
    return Number.isFinite(value) ? numberText(Number(value.toFixed(3))) : "—";
  });

/** Round numbers for an axis, about six of them. */
export function axisTicks([min, max]: [number, number]) {
  const least = (max - min) / 6;
  const magnitude = 10 ** Math.floor(Math.log10(least));
  const step = [1, 2, 5, 10].map((times) => times * magnitude).find((step) => step >= least) ?? Number.NaN;
  return ticksFrom(step * Math.ceil(min / step), max, step);
}

export function ticksFrom(first: number, max: number, step: number) {
  const count = Math.floor((max + SLIP - first) / step) + 1;
  if (!(count >= 0 && count <= MOST_TICKS)) throw new Error("The figure's scale can't be drawn.");
  return Array.from({ length: count }, (_, at) => Number((first + at * step).toFixed(6)));
}

/** The plot box of a graph inside its picture of 360 by 260. */
export const PLOT = { left: 38, right: 348, top: 14, bottom: 224 };

/** Where a graph's window lies in the plot box. */
export function plotOf({ x: [minX, maxX], y: [minY, maxY] }: Pick<GraphFigure, "x" | "y">) {
  const across = (x: number) => PLOT.left + ((x - minX) / (maxX - minX)) * (PLOT.right - PLOT.left);
  const down = (y: number) => PLOT.bottom - ((y - minY) / (maxY - minY)) * (PLOT.bottom - PLOT.top);
  const within = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);
  /** The axes; where 0 lies outside the window, the nearer edge stands for it. */
  const axes = { x: across(within(0, minX, maxX)), y: down(within(0, minY, maxY)) };
  return { across, down, axes };
}

/** A curve in as many pieces as can be seen of it: it may leave the window, or have a pole. */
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

/** The head of an arrow as one line through its tip. */
export function arrowHead([x1, y1]: Place, [x2, y2]: Place): Place[] {
  const direction = Math.atan2(y2 - y1, x2 - x1);
  const end = (turn: number): Place => [
    x2 - HEAD.length * Math.cos(direction + turn),
    y2 - HEAD.length * Math.sin(direction + turn),
  ];
  return [end(HEAD.angle), [x2, y2], end(-HEAD.angle)];
}

/** For the `points` of a line. */
export const pointsText = (places: Place[]) =>
  places.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(" ");
