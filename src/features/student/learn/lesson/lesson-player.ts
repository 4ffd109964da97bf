import { percentOf } from "#common/percent-of.ts";
import type { LessonItem } from "~/lib/lessons/item-kinds.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { type KindName, LearnTypes } from "../../../../core/learn/learn-types.ts";
import type { Component } from "./components/_lc-util.ts";
import { LessonComponents } from "./components/LessonComponents.ts";
import { completionCard } from "./lesson-end.ts";
import { markLessonComplete } from "./lesson-progress.ts";
import type { Lesson } from "./read-lesson.ts";
import { recordAnswer } from "./student-log.ts";

/** Elements of the page that the player updates. */
interface Frame {
  counter: HTMLElement;
  bar: HTMLElement;
  stage: HTMLElement;
  foot: HTMLElement;
}

const KIND_NAME = new Map<unknown, KindName>(
  Object.entries(LearnTypes.ComponentKind).map(([name, kind]) => [kind, name as KindName]),
);

/** Shows a lesson's items one after the other and records the results of graded ones. */
export class LessonPlayer {
  #lesson: Lesson;
  #frame: Frame;
  #at = 0;
  #graded = 0;
  #correct = 0;

  constructor(lesson: Lesson, frame: Frame) {
    this.#lesson = lesson;
    this.#frame = frame;
  }

  /** Shows the current item, or the summary after the last one. */
  renderItem() {
    for (const item of this.#lesson.items.slice(this.#at)) {
      const { kind } = item.content;
      const component = LessonComponents[KIND_NAME.get(kind) as KindName];
      if (component) {
        this.#play(item, component);
        return;
      }
      console.warn("[Lesson] Nothing shows items of kind", kind);
      this.#at += 1;
    }
    this.#finish();
  }

  #play(item: LessonItem, component: Component) {
    this.#showProgress();
    this.#frame.foot.hidden = true;
    const shown = component(item.content, (result) => this.#complete(item, result));
    shown.classList.add("item");
    this.#show(shown);
  }

  /** Focuses the new content, because the button that the student pressed has been removed. */
  #show(shown: HTMLElement) {
    const { stage } = this.#frame;
    shown.tabIndex = -1;
    fill(stage, shown);
    stage.scrollTop = 0;
    shown.focus({ preventScroll: true });
  }

  #showProgress() {
    const { length } = this.#lesson.items;
    const { bar, counter } = this.#frame;
    bar.style.width = `${percentOf(this.#at, length)}%`;
    counter.textContent = `${Math.min(this.#at + 1, length)} / ${length}`;
  }

  #complete(item: LessonItem, result: ItemResult) {
    const goOn = this.#stepFrom(this.#at);
    if (!LearnTypes.isGradedKind(item.content.kind)) return goOn();
    void recordAnswer(item, result);
    this.#graded += 1;
    if (result.correct) this.#correct += 1;
    const isLast = this.#at + 1 >= this.#lesson.items.length;
    const button = el(
      "button",
      {
        className: "action primary",
        // Screen readers announce this first, because the focus moves here before they have read the feedback.
        ariaDescription: result.correct ? "Right" : "Not right",
        onclick: goOn,
      },
      isLast ? "Finish" : "Continue",
      icon("arrow-right"),
    );
    const { foot, stage } = this.#frame;
    fill(foot, button);
    foot.hidden = false;
    button.focus();
    stage.querySelector(".notice:last-child")?.scrollIntoView({ block: "nearest" });
  }

  /** Returns a function that continues with the next item. Calling it again has no effect. */
  #stepFrom(at: number) {
    return () => {
      if (this.#at !== at) return;
      this.#at += 1;
      this.renderItem();
    };
  }

  #finish() {
    this.#showProgress();
    this.#frame.foot.hidden = true;
    markLessonComplete(this.#lesson);
    this.#show(completionCard(this.#lesson, this.#correct, this.#graded));
  }
}
