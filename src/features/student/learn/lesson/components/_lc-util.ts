import type { ItemContent } from "~/lib/lessons/item-kinds.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { keepEquations } from "~/lib/rich-text/units.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { type Child, el, icon } from "../../../../../core/element.ts";
import type { IconName } from "../../../../../core/icon-names.ts";
import { publish } from "../../../../../core/publish.ts";
import { kitElement, kitIcon } from "./kit.ts";

/**
 * Creates the element for a lesson item and calls `onDone` once with the result. The player does everything else,
 * such as recording the result and showing the next item.
 */
export type Component = (content: ItemContent, onDone: OnDone) => HTMLElement;
export type OnDone = (result: ItemResult) => void;

const now = () => Math.round(performance.now());

publish({ LC: { el: kitElement, icon: kitIcon, now, fadeIn } });

/** Adds the response time, measured from this call, and ignores all results after the first. */
export function withResponseTime(onDone: OnDone): OnDone {
  const shownAt = now();
  let isDone = false;
  return (result) => {
    if (isDone) return;
    isDone = true;
    onDone({ ...result, responseTimeMs: now() - shownAt });
  };
}

/** Completes an item that has no question, after it has been added to the page. */
export const completeUnanswered = (onDone: OnDone) => void setTimeout(() => onDone({ correct: true }));

export function fadeIn<Shown extends HTMLElement>(element: Shown, delayMs = 0) {
  element.classList.add("fading");
  element.style.animationDelay = `${delayMs}ms`;
  return element;
}

export const caption = (text: string) => el("p", { className: "label quiet" }, text);

export const title = (text: string) =>
  el("h2", { className: `title ${titleFace(text)}` }, keepEquations(text));

/** The button that completes a teaching item. */
export const continueButton = (label: string, onDone: OnDone) =>
  el("button", { className: "action primary wide", onclick: () => onDone({ correct: true }) }, label);

/** Must be on the page before it has content, so that screen readers announce the content. */
export const feedbackArea = () => el("div", { role: "status" });

interface Feedback {
  tone: "right" | "wrong" | "warm" | "blue";
  drawing?: IconName;
}

export const feedback = ({ tone, drawing }: Feedback, heading: Child[], ...more: Child[]) =>
  fadeIn(
    el(
      "div",
      { className: `notice ${tone}` },
      drawing && icon(drawing),
      el("div", {}, el("p", { className: "strong" }, heading), more),
    ),
  );

export const verdictIcon = (isRight: boolean): IconName => (isRight ? "check-circle" : "circle-x");
