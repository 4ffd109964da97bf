import type { ItemContent } from "~/lib/lessons/item-kinds.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { keepEquations } from "~/lib/rich-text/units.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { type Child, el, icon } from "../../../../../core/element.ts";
import type { IconName } from "../../../../../core/icon-names.ts";

/**
 * Draws one item of a lesson from its content, and tells once how it went. It knows neither the lesson nor the
 * student, and what comes after it is the player's business.
 */
export type Component = (content: ItemContent, onDone: OnDone) => HTMLElement;
export type OnDone = (result: ItemResult) => void;

const now = () => Math.round(performance.now());

/** Adds to the result how long the item took from here on. Later results than the first don't count. */
export function timed(onDone: OnDone): OnDone {
  const shownAt = now();
  let isDone = false;
  return (result) => {
    if (isDone) return;
    isDone = true;
    onDone({ ...result, responseTimeMs: now() - shownAt });
  };
}

/** For an item that leaves nothing to answer: it is done as soon as it stands on the page. */
export const passOver = (onDone: OnDone) => void setTimeout(() => onDone({ correct: true }));

export function fadeIn<Shown extends HTMLElement>(element: Shown, delayMs = 0) {
  element.classList.add("fading");
  element.style.animationDelay = `${delayMs}ms`;
  return element;
}

export const caption = (text: string) => el("p", { className: "label quiet" }, text);

export const title = (text: string) =>
  el("h2", { className: `title ${titleFace(text)}` }, keepEquations(text));

/** What a teaching item ends with. */
export const goOn = (label: string, onDone: OnDone) =>
  el("button", { className: "action primary wide", onclick: () => onDone({ correct: true }) }, label);

/** Stands under an item from the start, so that screen readers tell what comes into it. */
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

/** The drawing of a judged answer. */
export const verdictIcon = (isRight: boolean): IconName => (isRight ? "check-circle" : "circle-x");
