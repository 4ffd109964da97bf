import { textOf } from "~/lib/lessons/activity-answers.ts";
import { optionsOf } from "~/lib/lessons/item-kinds.ts";
import { el, icon } from "../../../../../core/element.ts";
import { type Component, fadeIn, feedback, feedbackArea, title, verdictIcon } from "./_lc-util.ts";
import { choiceButtons } from "./choice.ts";

const LETTERS = "ABCDEF";
const letterOf = (at: number) => LETTERS[at] ?? "?";

/** A question with lettered options. */
export const MultipleChoiceItem: Component = (content, onDone) => {
  const options = optionsOf(content);
  const correction = feedbackArea();
  const rows = choiceButtons({
    options,
    draw: ({ text }, at) => [
      el("span", { className: "lozenge" }, letterOf(at)),
      el("span", { className: "grow" }, text),
    ],
    judge(picked, rows) {
      for (const [at, row] of rows.entries()) {
        const isRight = options[at]?.correct === true;
        if (!isRight && options[at] !== picked) continue;
        row.firstElementChild?.classList.add(isRight ? "right" : "wrong");
        row.append(icon(verdictIcon(isRight)));
      }
      if (picked.correct) return;
      const right = letterOf(options.findIndex(({ correct }) => correct));
      correction.append(
        feedback({ tone: "warm" }, ["Not quite"], el("p", {}, `The correct answer was ${right}.`)),
      );
    },
    onDone,
  });
  return el(
    "div",
    {},
    title(textOf(content.stem)),
    el(
      "div",
      { className: "options" },
      rows.map((row, at) => fadeIn(row, 60 * at)),
    ),
    correction,
  );
};
