import { textOf } from "~/lib/lessons/activity-answers.ts";
import { optionsOf } from "~/lib/lessons/item-kinds.ts";
import { el } from "../../../../../core/element.ts";
import { type Component, caption, fadeIn, feedback, feedbackArea, title, verdictIcon } from "./_lc-util.ts";
import { choiceButtons } from "./choice.ts";

/** Several tiles, one of which doesn't belong to the others. */
export const OddOneOutItem: Component = (content, onDone) => {
  const options = optionsOf(content);
  const odd = options.find(({ correct }) => correct);
  const explanation = feedbackArea();
  const tiles = choiceButtons({
    options,
    draw: ({ text }) => [text],
    judge: ({ correct }) =>
      explanation.append(
        feedback(
          { tone: correct ? "right" : "wrong", drawing: verdictIcon(correct) },
          [correct ? "Correct!" : `The odd one was "${odd?.text ?? ""}"`],
          odd &&
            el("p", {}, el("b", {}, odd.text), " is the odd one — the others all share a common category."),
        ),
      ),
    onDone,
  });
  return el(
    "div",
    {},
    caption("Odd One Out"),
    title(textOf(content.prompt)),
    el(
      "div",
      { className: "options two" },
      tiles.map((tile, at) => fadeIn(tile, 60 * at)),
    ),
    explanation,
  );
};
