import { textOf } from "~/lib/lessons/activity-answers.ts";
import { el, icon } from "../../../../../core/element.ts";
import { type Component, caption, continueButton, fadeIn, title, withResponseTime } from "./_lc-util.ts";

/** Introduces a topic and says why it matters. */
export const HookCard: Component = ({ headline, bigPicture, examWeightNote }, onDone) =>
  el(
    "div",
    {},
    fadeIn(
      el(
        "div",
        {},
        icon("zap", "hero"),
        caption("Module Overview"),
        title(textOf(headline)),
        el("p", { className: "reading" }, textOf(bigPicture)),
      ),
    ),
    Boolean(examWeightNote) &&
      fadeIn(
        el("p", { className: "notice warm" }, icon("award"), el("span", {}, textOf(examWeightNote))),
        100,
      ),
    fadeIn(continueButton("Let's Go", withResponseTime(onDone)), 160),
  );
