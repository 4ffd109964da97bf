import { el } from "../../../core/element.ts";

/**
 * Says or asks something that the student must answer first: the page behind it rests. Answers the pressed choice, or
 * null when the box was closed without one. The last choice is the one to expect.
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

/** Has the student write something; null when they would rather not. `written` is what is there already. */
export async function askForText(text: string, written = "") {
  const field = el("textarea", {
    className: "input",
    rows: 6,
    ariaLabel: text,
    value: written,
    onkeydown(press) {
      // Escape is soon pressed, and would take along what was written.
      if (press.key === "Escape") press.preventDefault();
    },
  });
  const choice = await ask(text, { cancel: "Cancel", ok: "OK" }, field);
  return choice === "ok" ? field.value : null;
}
