import { textOf } from "~/lib/lessons/activity-answers.ts";
import { optionsOf } from "~/lib/lessons/item-kinds.ts";
import { el, fill } from "../../../../../core/element.ts";
import { type Component, caption, fadeIn, feedback, feedbackArea, title } from "./_lc-util.ts";
import { choiceButtons } from "./choice.ts";

/** A sentence with a gap and several words to choose from. */
export const FillBlankItem: Component = (content, onDone) => {
  const options = optionsOf(content);
  const blank = el("span", { className: "blank" }, "tap a word below");
  const sentence = title(textOf(content.sentence));
  const [before, after] = (sentence.textContent ?? "").split("__BLANK__");
  sentence.classList.add("sentence");
  fill(sentence, before, blank, after);
  const correction = feedbackArea();
  const words = choiceButtons({
    options,
    className: "word-choice",
    draw: ({ text }) => [text],
    judge({ text, correct }) {
      blank.textContent = text;
      blank.classList.add(correct ? "right" : "wrong");
      if (correct) return;
      const right = el("b", {}, options.find(({ correct }) => correct)?.text);
      correction.append(
        feedback({ tone: "wrong", drawing: "circle-x" }, ["The correct answer is ", right, "."]),
      );
    },
    onDone,
  });
  return fadeIn(
    el(
      "div",
      {},
      caption("Fill in the Blank"),
      sentence,
      el("div", { className: "word-choices" }, words),
      correction,
    ),
  );
};
