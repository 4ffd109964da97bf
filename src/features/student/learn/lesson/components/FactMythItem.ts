import { textOf } from "~/lib/lessons/activity-answers.ts";
import { optionsOf } from "~/lib/lessons/item-kinds.ts";
import { el, icon } from "../../../../../core/element.ts";
import { type Component, caption, fadeIn, feedback, feedbackArea, title, verdictIcon } from "./_lc-util.ts";
import { choiceButtons } from "./choice.ts";

/** A statement that the student judges as fact or myth. */
export const FactMythItem: Component = (content, onDone) => {
  const { statement, explanation, isFact } = content;
  const answers = optionsOf(content);
  // A wrong choice always shows the same misconception, whichever option the content has assigned it to.
  const misconceptionId = answers.find(({ misconceptionId }) => misconceptionId)?.misconceptionId;
  const reason = feedbackArea();
  const buttons = choiceButtons({
    options: answers.map((answer) => ({ ...answer, misconceptionId })),
    className: "declaration",
    draw: ({ id, text }) => [icon(verdictIcon(id === "fact")), text],
    judge({ correct }) {
      const verdict = `${correct ? "Correct!" : "Not quite"} — This is a ${isFact === true ? "FACT" : "MYTH"}`;
      reason.append(
        feedback(
          { tone: correct ? "right" : "wrong", drawing: verdictIcon(correct) },
          [verdict],
          el("p", {}, textOf(explanation)),
        ),
      );
    },
    onDone,
  });
  return fadeIn(
    el(
      "div",
      {},
      caption("Fact or Myth?"),
      title(textOf(statement)),
      el("div", { className: "options two" }, buttons),
      reason,
    ),
  );
};
