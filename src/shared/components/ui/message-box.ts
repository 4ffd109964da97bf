import { el } from "../../../core/element.ts";

/**
 * Shows a modal message. Resolves to the key of the chosen button, or to null if the student closed the dialog
 * without choosing. The last button is the default.
 *   await ask("3 questions unanswered. Submit anyway?", { stay: "Keep going", submit: "Submit" })
 */
export function ask<Choice extends string>(
  text: string,
  choices: Record<Choice, string>,
  field?: HTMLElement,
) {
  const names = Object.keys(choices) as Choice[];
  let pressed: Choice | null = null;
  const press = (name: Choice) => {
    pressed = name;
    box.close();
  };
  const box = el(
    "dialog",
    {
      className: "dialog",
      ariaLabel: text,
    },
    el("p", { className: "lead" }, text),
    field,
    el(
      "div",
      { className: "line answers" },
      names.map((name) => {
        const className = name === names.at(-1) ? "action primary" : "action";
        return el("button", { className, onclick: () => press(name) }, choices[name]);
      }),
    ),
  );
  document.body.append(box);
  box.showModal();
  (field ?? box.querySelector<HTMLElement>(".primary"))?.focus();
  return new Promise<Choice | null>((settle) => {
    box.onclose = () => {
      box.remove();
      settle(pressed);
    };
  });
}

export const say = (text: string) => ask(text, { ok: "OK" });

/** Asks the student for a text, which starts as `written`. Returns null if they cancel. */
export async function askForText(text: string, written = "") {
  const field = el("textarea", {
    className: "input",
    rows: 6,
    ariaLabel: text,
    value: written,
    onkeydown(press) {
      // Escape is easily pressed by mistake, and the text would be lost.
      if (press.key === "Escape") press.preventDefault();
    },
  });
  const choice = await ask(text, { cancel: "Cancel", ok: "OK" }, field);
  return choice === "ok" ? field.value : null;
}
