import { shuffle } from "#common/shuffle.ts";
import { correctOrderOf, isSameOrder, textOf } from "~/lib/lessons/activity-answers.ts";
import { el, fill, icon } from "../../../../../core/element.ts";
import {
  type Component,
  fadeIn,
  feedback,
  feedbackArea,
  title,
  verdictIcon,
  withResponseTime,
} from "./_lc-util.ts";

/** An object for each entry, because two entries may have the same text. */
interface Token {
  text: string;
}

const RESHUFFLES = 8;

/** Entries that the student puts in order. */
export const SequenceSorterItem: Component = (content, onDone) => {
  const done = withResponseTime(onDone);
  const right = correctOrderOf(content);
  let pool = mixed(right.map((text) => ({ text })));
  let placed: Token[] = [];
  let isGraded = false;

  const answer = el("ol", { className: "options", ariaLabel: "Your order" });
  const poolLabel = el("p", { className: "label quiet" }, "Tap to place in order");
  const chips = el("div", { className: "options two" });
  const check = el("button", { className: "action primary wide", onclick: grade }, "Check Order");
  const correction = feedbackArea();
  draw();
  return el(
    "div",
    { className: "sequence" },
    content.prompt !== undefined && title(textOf(content.prompt)),
    el("p", { className: "label quiet" }, "Your order"),
    answer,
    poolLabel,
    chips,
    check,
    correction,
  );

  function draw() {
    fill(answer, placed.length > 0 ? placed.map(row) : el("li", { className: "option waiting" }, EMPTY));
    fill(
      chips,
      pool.map((token, at) =>
        fadeIn(el("button", { className: "option", onclick: () => place(token) }, token.text), 45 * at),
      ),
    );
    poolLabel.hidden = chips.hidden = pool.length === 0;
    check.disabled = pool.length > 0;
  }

  function row(token: Token, at: number) {
    const isRight = token.text === right[at];
    const mark = isGraded ? (isRight ? "right" : "wrong") : "";
    const onclick = () => takeBack(token);
    return el(
      "li",
      {},
      el(
        "button",
        { className: `option ${mark}`, disabled: isGraded, onclick },
        el("span", { className: `lozenge ${mark || "chosen"}` }, at + 1),
        el("span", { className: "grow" }, token.text),
        isGraded && icon(verdictIcon(isRight)),
      ),
    );
  }

  function place(token: Token) {
    const at = pool.indexOf(token);
    pool = pool.filter((other) => other !== token);
    placed = [...placed, token];
    draw();
    focusNear(chips, at);
  }

  function takeBack(token: Token) {
    const at = placed.indexOf(token);
    placed = placed.filter((other) => other !== token);
    pool = [...pool, token];
    draw();
    focusNear(answer, at);
  }

  /** Focuses the button that has taken the place of the removed one. */
  function focusNear(list: HTMLElement, at: number) {
    const left = list.querySelectorAll("button");
    (left[at] ?? left[left.length - 1] ?? (pool.length > 0 ? chips.querySelector("button") : check))?.focus();
  }

  function grade() {
    isGraded = true;
    const correct = isSameOrder(
      placed.map(({ text }) => text),
      right,
    );
    draw();
    check.remove();
    if (!correct) {
      const lines = right.map((text, at) => el("p", {}, `${at + 1}. ${text}`));
      correction.append(feedback({ tone: "warm" }, ["Correct order"], lines));
    }
    done({ correct });
  }
};

const EMPTY = "Tap items below to build your order";

/** Shuffles the entries again if they are in the right order, up to a limit. */
function mixed(right: Token[]) {
  let order = shuffle(right, Math.random);
  for (let left = RESHUFFLES; left > 0 && order.every((token, at) => token === right[at]); left -= 1)
    order = shuffle(right, Math.random);
  return order;
}
