import { FEATURES } from "~/lib/onboarding/features.ts";
import { addressOf, assetAddress } from "../../../core/address.ts";
import { el, icon, show } from "../../../core/element.ts";
import { answerSheet } from "../answer-sheet.ts";
import { task, taskHeading } from "../start-frame.ts";

const ADVANCE_MS = 4000;
/** Tolerance in pixels, because scroll positions can be fractions. */
const NEARLY = 5;

const slides = el(
  "div",
  { className: "slides", onscroll: updateDots, ontouchstart: stopAutoScroll },
  FEATURES.map(({ title, line, picture }) =>
    el(
      "section",
      {},
      answerSheet(picture),
      el("div", {}, el("h2", {}, title), el("p", { className: "quiet" }, line)),
    ),
  ),
);
const dots = FEATURES.map(() => el("i"));
let advancing: ReturnType<typeof setInterval> | undefined;

show(
  el(
    "main",
    { className: "start welcome" },
    el(
      "section",
      { className: "pane", ariaLabel: "What Vazuzevu does" },
      slides,
      el("div", { className: "dots", ariaHidden: "true" }, dots),
      arrow("Previous", "chevron-left", -1),
      arrow("Next", "chevron-right", 1),
    ),
    task(
      false,
      el("img", { className: "logo", src: assetAddress("images/logo.png"), alt: "Vazuzevu", height: 56 }),
      taskHeading("Ready to Excel?", "Join thousands of students smashing their exams."),
      el("a", { className: "action primary", href: addressOf("authMethod") }, "Get Started"),
      el("p", { className: "note" }, "Version 1.0.0 • Vazuzevu App"),
    ),
  ),
);
updateDots();
startAutoScroll();

function startAutoScroll() {
  advancing = setInterval(() => {
    const end = slides.scrollWidth - slides.clientWidth;
    const isAtEnd = slides.scrollLeft >= end - NEARLY;
    slides.scrollTo({ left: isAtEnd ? 0 : slides.scrollLeft + slides.clientWidth });
  }, ADVANCE_MS);
}

function stopAutoScroll() {
  clearInterval(advancing);
}

/** Restarts the timer, so that the chosen slide is shown for the full time. */
function manualScroll(direction: 1 | -1) {
  stopAutoScroll();
  slides.scrollBy({ left: direction * slides.clientWidth });
  startAutoScroll();
}

function updateDots() {
  const current = Math.round(slides.scrollLeft / slides.clientWidth) || 0;
  for (const [place, dot] of dots.entries()) dot.classList.toggle("current", place === current);
}

function arrow(name: string, look: "chevron-left" | "chevron-right", direction: 1 | -1) {
  return el(
    "button",
    { className: `icon-button ${look}`, title: name, onclick: () => manualScroll(direction) },
    icon(look),
  );
}
