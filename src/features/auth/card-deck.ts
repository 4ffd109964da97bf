import { el } from "../../core/element.ts";
import { answerSheet } from "./answer-sheet.ts";

const TURN_MS = 4000;

const CARDS = [
  { title: "Offline-First", text: "Study anywhere, anytime.", picture: "##### ##### ##### #####" },
  { title: "Realistic CBT", text: "Simulate real exam conditions.", picture: ".#... ...#. #.... ..o.." },
  { title: "Ruvad Analytics", text: "Track progress effortlessly.", picture: "....o ...#o .###o ####o" },
];

/** Cards about the product, shown one after the other. */
export function cardDeck() {
  const cards = CARDS.map(({ title, text, picture }) =>
    el(
      "div",
      {},
      answerSheet(picture),
      el("h3", { className: "lead" }, title),
      el("p", { className: "quiet" }, text),
    ),
  );
  let current = 0;
  function updateCards() {
    for (const [place, card] of cards.entries()) {
      card.classList.toggle("front", place === current);
      card.ariaHidden = String(place !== current);
    }
  }
  updateCards();
  setInterval(() => {
    current = (current + 1) % cards.length;
    updateCards();
  }, TURN_MS);
  return el("div", { className: "deck" }, cards);
}
