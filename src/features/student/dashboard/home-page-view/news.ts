import { el } from "../../../../core/element.ts";

const SLIDE_MS = 4500;

/** `shaded` and `lit` are indexes of the lozenges that form a small picture above the text. */
const NEWS = [
  { text: "Every answer explained", shaded: [1, 8], lit: [10] },
  { text: "No network? Carry on", shaded: [0, 6, 12], lit: [8] },
  { text: "A little each day adds up", shaded: [0, 1, 2, 3], lit: [4] },
];
const LOZENGES = Array.from({ length: 15 }, (_, place) => place);

const slides = NEWS.map(({ text, shaded, lit }) =>
  el(
    "div",
    { className: "news" },
    el(
      "div",
      { ariaHidden: "true" },
      LOZENGES.map((place) =>
        el("i", { className: shaded.includes(place) ? "shaded" : lit.includes(place) ? "lit" : "" }),
      ),
    ),
    el("b", { className: "lead" }, text),
  ),
);
const dots = NEWS.map(() => el("i"));
let shown = 0;

export const news = el(
  "section",
  { className: "section" },
  el("h2", { className: "lead" }, "Updates from Vazuzevu"),
  slides,
  el("p", { className: "dots", ariaHidden: "true" }, dots),
);
goTo(0);
setInterval(() => goTo((shown + 1) % NEWS.length), SLIDE_MS);

function goTo(slide: number) {
  shown = slide;
  for (const [place, element] of slides.entries()) element.hidden = place !== slide;
  for (const [place, dot] of dots.entries()) dot.className = place === slide ? "on" : "";
}
