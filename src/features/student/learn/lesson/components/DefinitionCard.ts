import { isRecord } from "#common/is-record.ts";
import { textOf } from "~/lib/lessons/activity-answers.ts";
import { type Child, el, fill } from "../../../../../core/element.ts";
import {
  type Component,
  continueButton,
  fadeIn,
  feedback,
  feedbackArea,
  title,
  withResponseTime,
} from "./_lc-util.ts";

/** A definition with highlighted words that show a hint. */
export const DefinitionCard: Component = ({ term, definition, highlights }, onDone) => {
  const listed = Array.isArray(highlights) ? highlights.filter(isRecord) : [];
  const wanted = listed.map(({ word }) => textOf(word));
  const words: HTMLButtonElement[] = [];
  const hint = feedbackArea();
  const invitation = el("p", { className: "note" }, "Tap a highlighted word for a hint");
  invitation.hidden = listed.length === 0;

  function open(word: string) {
    const isOpen = hint.dataset.word === word;
    hint.dataset.word = isOpen ? "" : word;
    invitation.hidden = !isOpen;
    for (const button of words) button.ariaExpanded = String(!isOpen && button.textContent === word);
    if (isOpen) return fill(hint);
    const text = textOf(listed[wanted.indexOf(word)]?.hint);
    fill(hint, feedback({ tone: "blue" }, [word], el("p", {}, text)));
  }

  const marked = (word: string) => {
    const button = el(
      "button",
      { className: "word", ariaExpanded: "false", onclick: () => open(word) },
      word,
    );
    words.push(button);
    return button;
  };
  return fadeIn(
    el(
      "div",
      {},
      title(textOf(term)),
      el("p", { className: "reading definition" }, withWords(textOf(definition), wanted, marked)),
      hint,
      invitation,
      continueButton("Got it", withResponseTime(onDone)),
    ),
  );
};

/**
 * Highlights the words in the order of the list, each once. A word that doesn't follow the previous one is skipped.
 */
function withWords(text: string, words: string[], marked: (word: string) => HTMLElement) {
  const parts: Child[] = [];
  let rest = text;
  for (const word of words) {
    const at = word ? rest.indexOf(word) : -1;
    if (at < 0) continue;
    parts.push(rest.slice(0, at), marked(word));
    rest = rest.slice(at + word.length);
  }
  return [...parts, rest];
}
