import type { Variables } from "#common/learn/expression.ts";
import type { Figure, FigureValue } from "#common/learn/figures.ts";

/** Props of all kinds of figures. */
export interface DrawnProps<Kind extends Figure> {
  figure: Kind;
  /** The sliders' values. */
  values: Variables;
  evaluate: (source: FigureValue, values: Variables) => number;
}
