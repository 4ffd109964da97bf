import { mountMascot } from "~/lib/home/mascot.ts";
import { el } from "../../../../core/element.ts";

/** The mascot as the presenter of explainers. The page's style sheet draws its expressions. */
export function presenter() {
  const element = el("div", { className: "presenter" });
  const figure = mountMascot(element);
  return {
    element,
    show(expression: string) {
      element.dataset.expression = expression;
      if (expression === "celebrate") figure.celebrate();
    },
    talk: (isTalking: boolean) => element.classList.toggle("talking", isTalking),
  };
}

export type Presenter = ReturnType<typeof presenter>;
