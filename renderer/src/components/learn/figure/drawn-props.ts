import type { Variables } from "#common/learn/expression.ts";
import type { Figure, FigureValue } from "#common/learn/figures.ts";

/** What every kind of figure is drawn from. */
export interface DrawnProps<Kind extends Figure> {
  figure: Kind;
  /** Where the sliders stand. */
  values: Variables;
  evaluate: (source: FigureValue, values: Variables) => number;
}
