import type { DrawingFigure, DrawingLabel } from "#common/learn/figures.ts";
import { FigureText } from "../rich.tsx";

interface DrawingLabelsProps {
  labels: DrawingLabel[];
  chosen: DrawingLabel | undefined;
  onChoose: (label: DrawingLabel | undefined) => void;
}

/** The numbered markers over a drawing. Pressing the selected one again deselects it. */
export const LabelMarkers = ({
  size,
  ...props
}: DrawingLabelsProps & { size: Pick<DrawingFigure, "w" | "h"> }) =>
  props.labels.map((label, at) => (
    <button
      key={label.id}
      type="button"
      aria-label={`Part ${at + 1}: ${label.title}`}
      aria-pressed={label === props.chosen}
      className="label-marker"
      style={{ left: `${(label.x / size.w) * 100}%`, top: `${(label.y / size.h) * 100}%` }}
      onClick={() => props.onChoose(label === props.chosen ? undefined : label)}
    >
      {at + 1}
    </button>
  ));

/** The description of the selected part, and the names of all parts. */
export const LabelPanel = ({ labels, chosen, onChoose }: DrawingLabelsProps) => (
  <div className="grid gap-3">
    <p aria-live="polite">
      {chosen ? (
        <>
          <strong className="font-semibold">{chosen.title}. </strong>
          <FigureText md={chosen.md} />
        </>
      ) : (
        <span className="text-muted-foreground">Tap a number to see what it is.</span>
      )}
    </p>
    <div className="chips">
      {labels.map((label, at) => (
        <button
          key={label.id}
          type="button"
          aria-pressed={label === chosen}
          className="chip"
          onClick={() => onChoose(label)}
        >
          {`${at + 1}. ${label.title}`}
        </button>
      ))}
    </div>
  </div>
);
