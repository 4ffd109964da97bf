import type { ItemOption } from "~/lib/lessons/item-kinds.ts";
import { markOf, resultOf } from "~/lib/lessons/picked-option.ts";
import { type Child, el } from "../../../../../core/element.ts";
import { completeUnanswered, type OnDone, withResponseTime } from "./_lc-util.ts";

interface Choice {
  options: ItemOption[];
  className?: string;
  draw: (option: ItemOption, at: number) => Child[];
  /** Shows the explanation after the buttons have been marked. */
  judge: (picked: ItemOption, buttons: HTMLButtonElement[]) => void;
  onDone: OnDone;
}

/** Returns a button for each option. The first choice is final. */
export function choiceButtons({ options, className = "", draw, judge, onDone }: Choice) {
  const done = withResponseTime(onDone);
  const buttons = options.map((option, at) =>
    el("button", { className: `option ${className}`, onclick: () => pick(option) }, draw(option, at)),
  );
  if (options.length === 0) completeUnanswered(done);
  return buttons;

  function pick(picked: ItemOption) {
    for (const [at, button] of buttons.entries()) {
      button.disabled = true;
      button.classList.add(markOf(options[at] as ItemOption, picked));
    }
    judge(picked, buttons);
    done(resultOf(picked));
  }
}
