import { shuffle } from "#common/shuffle.ts";
import { pairsOf, textOf } from "~/lib/lessons/activity-answers.ts";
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

const FLASH_MS = 700;

/** Two columns whose entries have to be matched. Wrong attempts don't count, so the result is always correct. */
export const MatrixMatchItem: Component = ({ prompt, pairs: written }, onDone) => {
  const done = withResponseTime(onDone);
  const pairs = pairsOf({ pairs: written });
  const partners = shuffle(pairs, Math.random);
  /** Indexes of the matched entries in each column. */
  const matched = { left: new Set<number>(), right: new Set<number>() };
  let selected: number | undefined;
  let wrong: number | undefined;
  let flash: ReturnType<typeof setTimeout>;

  const left = pairs.map(({ left }, at) => cell(left, () => select(at)));
  const right = partners.map(({ right }, at) => cell(right, () => tryPartner(at)));
  const hint = el("p", { className: "note hint" });
  const success = feedbackArea();
  if (pairs.length === 0) completeUnanswered(done);
  paint();
  return fadeIn(
    el(
      "div",
      {},
      caption("Matrix Match"),
      Boolean(prompt) && title(textOf(prompt)),
      el(
        "div",
        { className: "match" },
        el("div", { className: "options" }, left),
        el("div", { className: "options" }, right),
      ),
      hint,
      success,
    ),
  );

  function select(at: number) {
    if (matched.left.has(at) || wrong !== undefined) return;
    selected = at === selected ? undefined : at;
    paint();
  }

  function tryPartner(at: number) {
    if (selected === undefined || matched.right.has(at)) return;
    clearTimeout(flash);
    // Compares texts instead of indexes, because two entries may have the same partner.
    if (pairs[selected]?.right === partners[at]?.right) match(selected, at);
    else {
      wrong = at;
      flash = setTimeout(clearSelection, FLASH_MS);
      paint();
    }
  }

  function match(one: number, other: number) {
    matched.left.add(one);
    matched.right.add(other);
    clearSelection();
    if (matched.left.size < pairs.length) return left.find((_, at) => !matched.left.has(at))?.focus();
    hint.hidden = true;
    success.append(feedback({ tone: "right", drawing: "check-circle" }, ["All pairs matched!"]));
    done({ correct: true });
  }

  function clearSelection() {
    selected = undefined;
    wrong = undefined;
    paint();
  }

  function paint() {
    const isWrong = wrong !== undefined;
    for (const [at, button] of left.entries()) {
      const isMatched = matched.left.has(at);
      look(button, isMatched, at === selected && (isWrong ? "wrong" : "chosen"));
      button.ariaPressed = String(at === selected);
      if (isMatched && button.childElementCount === 1) button.append(icon("check"));
    }
    for (const [at, button] of right.entries()) look(button, matched.right.has(at), at === wrong && "wrong");
    const progress = matched.left.size > 0 && ` (${matched.left.size}/${pairs.length} matched)`;
    fill(hint, icon("info"), el("span", {}, "Tap a left item, then tap its match on the right.", progress));
  }
};

const cell = (text: string, onclick: () => void) =>
  el("button", { className: "option", onclick }, el("span", { className: "grow" }, text));

function look(button: HTMLButtonElement, isMatched: boolean, state: string | false) {
  button.className = `option ${isMatched ? "right" : state || ""}`.trim();
  button.disabled = isMatched;
}
