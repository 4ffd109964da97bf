import "./figure.css";
import { type CSSProperties, type ReactNode, useMemo, useState } from "react";
import type { DrawingLabel, Figure, FlowFigure } from "#common/learn/figures.ts";
import { ErrorBoundary } from "~/components/error-boundary.tsx";
import { Slider } from "~/components/slider.tsx";
import {
  ensureDrawable,
  expressionReader,
  initialValues,
  numberText,
  readoutText,
} from "~/lib/learn/figure-geometry.ts";
import { Drawing } from "./drawing.tsx";
import { LabelMarkers, LabelPanel } from "./drawing-labels.tsx";
import type { DrawnProps } from "./drawn-props.ts";
import { Flow } from "./flow.tsx";
import { GRAPH_SIZE, Graph } from "./graph.tsx";
import { NUMBER_LINE_SIZE, NumberLine } from "./number-line.tsx";

interface FigureViewProps {
  figure: Figure;
  /** A description of the figure. */
  alt: string;
  caption?: string;
}

type MovingFigure = Exclude<Figure, FlowFigure>;

/**
 * A figure with its sliders. Change its key to show another figure, as the sliders keep their positions. If it can't
 * be drawn, the description is shown instead.
 */
export const FigureView = ({ caption, ...props }: FigureViewProps) => (
  <figure className="board dark">
    <ErrorBoundary fallback={<p>{props.alt}</p>}>
      {props.figure.type === "flow" ? (
        <Flow figure={props.figure} alt={props.alt} />
      ) : (
        <MovableFigure figure={props.figure} alt={props.alt} />
      )}
    </ErrorBoundary>
    {caption && <figcaption className="text-muted-foreground">{caption}</figcaption>}
  </figure>
);

function MovableFigure({ figure, alt }: { figure: MovingFigure; alt: string }) {
  const { params = [], readout } = figure;
  const [values, setValues] = useState(() => initialValues(params));
  const [chosen, setChosen] = useState<DrawingLabel>();
  const evaluate = useMemo(() => {
    ensureDrawable(figure);
    const names = (figure.params ?? []).map(({ id }) => id);
    return expressionReader(figure.type === "graph" ? [...names, "x"] : names);
  }, [figure]);

  const labels = (figure.type === "drawing" && figure.labels) || [];
  const choice = { labels, chosen, onChoose: setChosen };
  const size = sizeOf(figure);
  return (
    <>
      <Picture size={size} alt={alt} over={<LabelMarkers size={size} {...choice} />}>
        <Drawn figure={figure} values={values} evaluate={evaluate} />
      </Picture>
      {labels.length > 0 && <LabelPanel {...choice} />}
      {params.length > 0 && (
        <div className="sliders">
          {params.map(({ id, ...param }) => (
            <Slider
              key={id}
              {...param}
              value={values[id] ?? param.initial}
              valueText={numberText(values[id] ?? param.initial)}
              onChange={(value) => setValues({ ...values, [id]: value })}
            />
          ))}
        </div>
      )}
      {readout && (
        <output className="lead">{readoutText(readout, (source) => evaluate(source, values))}</output>
      )}
    </>
  );
}

function Drawn({ figure, ...props }: DrawnProps<MovingFigure>) {
  if (figure.type === "graph") return <Graph figure={figure} {...props} />;
  if (figure.type === "numberline") return <NumberLine figure={figure} />;
  return <Drawing figure={figure} {...props} />;
}

function sizeOf(figure: MovingFigure) {
  if (figure.type === "graph") return GRAPH_SIZE;
  return figure.type === "numberline" ? NUMBER_LINE_SIZE : figure;
}

interface PictureProps {
  size: { w: number; h: number };
  alt: string;
  /** Buttons over the picture, positioned in its coordinates. */
  over: ReactNode;
  children: ReactNode;
}

/** Scales the picture to the available space. */
function Picture({ size: { w, h }, alt, over, children }: PictureProps) {
  if (!(w > 0 && h > 0)) throw new Error("The figure has no size.");
  return (
    <div className="picture" style={{ "--proportion": w / h } as CSSProperties}>
      <div>
        <svg role="img" aria-label={alt} viewBox={`0 0 ${w} ${h}`}>
          {children}
        </svg>
        {over}
      </div>
    </div>
  );
}
