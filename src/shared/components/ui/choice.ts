import { type Child, el, icon } from "../../../core/element.ts";

/** A button for an answer option, with its letter in a lozenge. */
export function choice(letter: string, text: Child, choose: () => void) {
  return el(
    "button",
    { className: "option", onclick: choose },
    el("span", { className: "lozenge" }, letter),
    " ",
    el("span", { className: "grow" }, text),
  );
}

export function showChosen(choices: HTMLButtonElement[], chosen: HTMLButtonElement) {
  for (const choice of choices) {
    choice.ariaPressed = String(choice === chosen);
    choice.classList.toggle("chosen", choice === chosen);
    choice.firstElementChild?.classList.toggle("chosen", choice === chosen);
  }
}

/** Disables all options and marks the right one green and a wrong choice red. */
export function markChoices(
  choices: HTMLButtonElement[],
  chosen: HTMLButtonElement | undefined,
  isRight: (place: number) => boolean,
) {
  for (const [place, choice] of choices.entries()) {
    choice.disabled = true;
    choice.classList.remove("chosen");
    choice.firstElementChild?.classList.remove("chosen");
    if (isRight(place)) mark(choice, "right");
    else if (choice === chosen) mark(choice, "wrong");
    else choice.classList.add("dim");
  }
}

/** Adds an icon too, because not everybody can tell green from red. */
export function mark(choice: HTMLElement, verdict: "right" | "wrong") {
  choice.classList.add(verdict);
  choice.querySelector(".lozenge")?.classList.add(verdict);
  const sign = icon(verdict === "right" ? "check" : "x");
  Object.assign(sign, { ariaHidden: null, role: "img", ariaLabel: verdict === "right" ? "Right" : "Wrong" });
  choice.append(sign);
}
