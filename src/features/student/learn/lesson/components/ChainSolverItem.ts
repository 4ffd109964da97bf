import { type ChainStep, chainStepsOf, isStepRight, textOf } from "~/lib/lessons/activity-answers.ts";
import { el, fill, icon } from "../../../../../core/element.ts";
import {
  type Component,
  caption,
  completeUnanswered,
  fadeIn,
  feedback,
  feedbackArea,
  title,
  withResponseTime,
} from "./_lc-util.ts";

const FOCUS_DELAY_MS = 30;

/** A problem in several steps. The student repeats each step until it is right. */
export const ChainSolverItem: Component = (content, onDone) => {
  const done = withResponseTime(onDone);
  const steps = chainStepsOf(content);
  const asked = steps.filter(({ revealed }) => !revealed);
  let solved = 0;
  const list = el("ol", { className: "steps" });
  const success = feedbackArea();
  draw();
  if (asked.length === 0) completeUnanswered(done);
  return fadeIn(el("div", {}, caption("Step-by-Step"), title(textOf(content.problem)), list, success));

  function draw(wasWrong = false) {
    fill(
      list,
      steps.map((step, at) => {
        const place = asked.indexOf(step);
        const isSolved = !step.revealed && place < solved;
        const state = step.revealed || isSolved ? "right" : place === solved ? "" : "dim";
        return el(
          "li",
          { className: `step ${state}`, tabIndex: -1, ariaCurrent: place === solved ? "step" : null },
          el("span", { className: `lozenge ${state}` }, isSolved ? icon("check") : at + 1),
          el(
            "div",
            { className: "grow" },
            el("p", {}, step.prompt),
            step.revealed && el("b", { className: "pill right" }, step.expected),
            place === solved && answerField(step, wasWrong),
            state === "right" && step.explanation && el("p", { className: "note" }, step.explanation),
          ),
        );
      }),
    );
  }

  function answerField(step: ChainStep, wasWrong: boolean) {
    const field = el("input", {
      className: "input",
      placeholder: "Your answer…",
      ariaLabel: step.prompt,
      autocomplete: "off",
      spellcheck: false,
    });
    setTimeout(() => {
      // The student may have focused another control in the meantime.
      if (list.contains(document.activeElement)) return;
      // After the first step, focus the step itself, so that screen readers read its text before the field.
      (solved === 0 ? field : field.closest("li"))?.focus();
    }, FOCUS_DELAY_MS);
    const form = el("form", { className: "line" }, field, el("button", { className: "action" }, "Check"));
    form.onsubmit = (submission) => {
      submission.preventDefault();
      check(step, field.value);
    };
    return [
      form,
      wasWrong && el("p", { className: "again", role: "alert" }, "Try again — check your working."),
    ];
  }

  function check(step: ChainStep, typed: string) {
    if (!isStepRight(step, typed)) return draw(true);
    solved += 1;
    draw();
    if (solved < asked.length) return;
    success.append(
      feedback({ tone: "right", drawing: "check-circle" }, ["Problem solved! All steps complete."]),
    );
    done({ correct: true });
  }
};
