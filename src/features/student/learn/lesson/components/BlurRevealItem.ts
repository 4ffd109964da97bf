import { textOf } from "~/lib/lessons/activity-answers.ts";
import { imageOf } from "~/lib/lessons/item-kinds.ts";
import { el, icon } from "../../../../../core/element.ts";
import {
  type Component,
  caption,
  continueButton,
  fadeIn,
  feedback,
  feedbackArea,
  title,
  withResponseTime,
} from "./_lc-util.ts";

/** A blurred picture that the student guesses. */
export const BlurRevealItem: Component = (content, onDone) => {
  const prompt = textOf(content.prompt);
  const done = withResponseTime(onDone);
  const label = feedbackArea();
  const veil = el("button", { className: "veil", onclick: reveal }, icon("eye"), "Tap to Reveal");
  const picture = el("img", { src: imageOf(content) ?? "", alt: prompt });
  const item = el(
    "div",
    {},
    caption("Blur-then-Reveal"),
    title(prompt),
    el("div", { className: "veiled" }, picture, veil),
    label,
  );
  return item;

  function reveal() {
    veil.remove();
    label.append(feedback({ tone: "right", drawing: "check-circle" }, [textOf(content.revealLabel)]));
    const button = fadeIn(continueButton("Got it", done), 60);
    item.append(button);
    button.focus();
  }
};
