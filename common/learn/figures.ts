/** The figures of lessons, readings, questions and cards: pictures as data, so that they can be moved. */
export type Figure = GraphFigure | NumberLineFigure | DrawingFigure | FlowFigure;

/** A number, or an expression in which the figure's sliders are variables. */
export type FigureValue = number | string;

export type FigureInk = "ink" | "muted" | "primary" | "accent" | "good" | "bad" | "soft" | "surface";

/** A slider. Its id is the name of its variable. */
export interface FigureParam {
  id: string;
  label: string;
  min: number;
  max: number;
  step: number;
  initial: number;
}

interface Movable {
  params?: FigureParam[];
  /** A sentence with expressions between { and }. */
  readout?: string;
}

export interface GraphFigure extends Movable {
  type: "graph";
  x: [min: number, max: number];
  y: [min: number, max: number];
  xLabel?: string;
  yLabel?: string;
  curves: GraphCurve[];
  points?: GraphPoint[];
}

export interface GraphCurve {
  /** In `x` and the variables of the sliders. */
  expr: FigureValue;
  from?: number;
  to?: number;
  ink?: FigureInk;
  dashed?: boolean;
}

export interface GraphPoint {
  x: FigureValue;
  y: FigureValue;
  label?: string;
  ink?: FigureInk;
}

export interface NumberLineFigure extends Movable {
  type: "numberline";
  min: number;
  max: number;
  step: number;
  ranges?: NumberLineRange[];
  points?: NumberLinePoint[];
}

interface NumberLineRange {
  from: number;
  to: number;
  fromOpen?: boolean;
  toOpen?: boolean;
  ink?: FigureInk;
}

interface NumberLinePoint {
  x: number;
  open?: boolean;
  label?: string;
  ink?: FigureInk;
}

export interface DrawingFigure extends Movable {
  type: "drawing";
  w: number;
  h: number;
  shapes: DrawingShape[];
  labels?: DrawingLabel[];
}

export type DrawingShape = Stroke &
  (
    | {
        s: "line";
        x1: FigureValue;
        y1: FigureValue;
        x2: FigureValue;
        y2: FigureValue;
        w?: number;
        arrow?: boolean;
      }
    | { s: "circle"; x: FigureValue; y: FigureValue; r: FigureValue; sw?: number; fill?: FigureInk }
    | {
        s: "rect";
        x: FigureValue;
        y: FigureValue;
        w: FigureValue;
        h: FigureValue;
        /** The corners' radius. */
        r?: number;
        sw?: number;
        fill?: FigureInk;
      }
    | { s: "path"; d: string; sw?: number; fill?: FigureInk }
    | {
        s: "text";
        x: FigureValue;
        y: FigureValue;
        t: string;
        size?: number;
        bold?: boolean;
        anchor?: "start" | "middle" | "end";
      }
  );

interface Stroke {
  ink?: FigureInk;
  dashed?: boolean;
}

export interface DrawingLabel {
  id: string;
  x: number;
  y: number;
  title: string;
  md: string;
}

export interface FlowFigure {
  type: "flow";
  direction?: "right" | "down";
  nodes: FlowNode[];
  links: FlowLink[];
}

interface FlowNode {
  id: string;
  title: string;
  md?: string;
  ink?: FigureInk;
}

interface FlowLink {
  from: string;
  to: string;
  label?: string;
}
