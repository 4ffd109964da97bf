import { compileExpression, type Variables } from "#common/learn/expression.ts";
import type {
  DrawingFigure,
  DrawingShape,
  Figure,
  FigureParam,
  FigureValue,
  GraphFigure,
  NumberLineFigure,
} from "#common/learn/figures.ts";

/** A value of a figure with its limits, which must hold for all positions of the sliders. */
type Limited = [value: FigureValue, min: number, max: number];

/** Finds what would be wrong in a figure on the screen, for several positions of its sliders. */
export function figureFaults(figure: Figure): string[] {
  if (figure.type === "flow") return [];
  const { params = [], readout = "" } = figure;
  const names = params.map(({ id }) => id);
  const positions = positionsOf(params);
  const limited = limitedValues(figure);
  const told = [...readout.matchAll(/\{([^}]+)\}/g)].map(([, source = ""]) => source);
  const curves = figure.type === "graph" ? figure.curves : [];
  try {
    for (const source of told) compileExpression(source, names);
    const drawn = [...limited.map(([value]) => value), ...curves.map(({ expr }) => expr), ...told].join(" ");
    return [
      ...limited.flatMap((value) => leavesPicture(value, names, positions)),
      ...curves
        .filter(({ expr }) => !isSeen(expr, figure as GraphFigure, names, positions[0] ?? {}))
        .map(({ expr }) => `${expr} can hardly be seen in this window`),
      ...names
        .filter((name) => !new RegExp(`\\b${name}\\b`).test(drawn))
        .map((name) => `the slider ${name} moves nothing`),
    ];
  } catch (error) {
    return [(error as Error).message];
  }
}

/** Returns all combinations of the sliders' initial, lowest, middle and highest values. */
function positionsOf(params: FigureParam[]) {
  return params.reduce<Variables[]>(
    (positions, { id, min, max, initial }) =>
      [initial, min, (min + max) / 2, max].flatMap((value) =>
        positions.map((position) => ({ ...position, [id]: value })),
      ),
    [{}],
  );
}

function leavesPicture([value, min, max]: Limited, names: string[], positions: Variables[]) {
  const valueAt = compileExpression(value, names);
  const outside = positions.find(
    (position) => !(valueAt(position) >= min - 1e-6 && valueAt(position) <= max + 1e-6),
  );
  return outside
    ? [`${value} is ${valueAt(outside)}, not ${min} to ${max}, at ${JSON.stringify(outside)}`]
    : [];
}

function isSeen(expr: FigureValue, { x, y }: GraphFigure, names: string[], position: Variables) {
  const valueAt = compileExpression(expr, [...names, "x"]);
  const samples = Array.from({ length: 161 }, (_, place) => x[0] + ((x[1] - x[0]) * place) / 160);
  const isInside = (value: number) => value >= y[0] && value <= y[1];
  return samples.filter((at) => isInside(valueAt({ ...position, x: at }))).length >= 10;
}

function limitedValues(figure: GraphFigure | NumberLineFigure | DrawingFigure): Limited[] {
  if (figure.type === "drawing") return figure.shapes.flatMap((shape) => edgesOf(shape, figure));
  if (figure.type === "graph")
    return (figure.points ?? []).flatMap(({ x, y }): Limited[] => [
      [x, ...figure.x],
      [y, ...figure.y],
    ]);
  const { ranges = [], points = [], min, max } = figure;
  return [...ranges.flatMap(({ from, to }) => [from, to]), ...points.map(({ x }) => x)].map((x) => [
    x,
    min,
    max,
  ]);
}

function edgesOf(shape: DrawingShape, { w, h }: DrawingFigure): Limited[] {
  const across = (...values: FigureValue[]) => values.map((value): Limited => [value, 0, w]);
  const down = (...values: FigureValue[]) => values.map((value): Limited => [value, 0, h]);
  if (shape.s === "line") return [...across(shape.x1, shape.x2), ...down(shape.y1, shape.y2)];
  if (shape.s === "circle") return [...across(shape.x, shape.r), ...down(shape.y)];
  if (shape.s === "rect")
    return [
      ...across(shape.x, shape.w, `(${shape.x})+(${shape.w})`),
      ...down(shape.y, shape.h, `(${shape.y})+(${shape.h})`),
    ];
  if (shape.s === "path") return [];
  const { x, y, t, size = 14, anchor = "start" } = shape;
  // An estimate of the text's width. Two units may extend over the edge.
  const width = t.length * size * 0.53 - 2;
  const left = { start: 0, middle: width / 2, end: width }[anchor];
  return [...across(`(${x})-${left}+2`, `(${x})-${left}+${width}`), ...down(y)];
}
