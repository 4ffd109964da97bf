import type { PracticalStep } from "../../../../core/data/practicals/practical.ts";
import { type Child, el, icon } from "../../../../core/element.ts";
import { iconNamed } from "../../../../core/icon-names.ts";
import { choice, mark, markChoices } from "../../../../shared/components/ui/choice.ts";
import { ring } from "../../../../shared/components/ui/ring.ts";
import type { Attempt } from "./attempt.ts";
import { readingStep } from "./reading-step.ts";
import { tableStep } from "./table-step.ts";

/** Returns a step's content. A step of an unknown type shows only its title and can be skipped. */
export function contentOf(step: PracticalStep, attempt: Attempt): Child[] {
  const { type, apparatus, procedure, reading, dataTable, mcq } = step;
  if (type === "apparatus" && apparatus) return [body(step), ...apparatusStep(apparatus, attempt)];
  if (type === "procedure" && procedure) return [body(step), procedureStep(procedure, attempt)];
  if (type === "reading" && reading) return readingStep(step.title, reading, attempt);
  if (type === "data-table" && dataTable) return [body(step), ...tableStep(dataTable, attempt)];
  if (type === "mcq" && mcq) return [body(step), ...questionStep(mcq, attempt)];
  attempt.finishStep();
  if (type === "summary") return [result(attempt.share()), body(step)];
  return [type === "intro" && body(step)];
}

const body = ({ body }: PracticalStep) => body && el("p", { className: "reading" }, body);

function apparatusStep(items: NonNullable<PracticalStep["apparatus"]>, attempt: Attempt) {
  const essentials = items.filter(({ essential }) => essential).length;
  const buttons = items.map(({ name, icon: drawing }) => {
    const button = el(
      "button",
      { className: "option", ariaPressed: "false", onclick: toggleApparatus },
      icon(iconNamed(drawing, "flask-conical")),
      el("span", { className: "grow" }, name),
    );
    function toggleApparatus() {
      button.ariaPressed = String(button.classList.toggle("chosen"));
    }
    return button;
  });
  const note = el("p", { className: "note", role: "status" });
  const check = el("button", { className: "action primary", onclick: checkApparatus }, "Check selection");
  attempt.offer({ toggleApparatus: pressing(items, buttons), checkApparatus });

  function checkApparatus() {
    let earned = 0;
    for (const [at, button] of buttons.entries()) {
      const isEssential = items[at]?.essential === true;
      const isChosen = button.classList.contains("chosen");
      if (isChosen) earned += isEssential ? 1 : -1;
      button.disabled = true;
      button.classList.remove("chosen");
      if (isChosen === isEssential) mark(button, "right");
      else if (isChosen) mark(button, "wrong");
    }
    attempt.recordScore({ earned: Math.max(0, earned), max: essentials });
    note.textContent = `${essentials} items were required — green is correct, red is a mistake.`;
    check.hidden = true;
    attempt.finishStep();
  }
  return [el("div", { className: "options shelf" }, buttons), note, check];
}

function procedureStep(lines: NonNullable<PracticalStep["procedure"]>, attempt: Attempt) {
  let left = lines.length;
  const rows = lines.map(({ text }, at) => {
    const number = el("span", { className: "lozenge" }, at + 1);
    const row = el(
      "button",
      { ariaPressed: "false", onclick: markProcedureDone },
      number,
      el("span", { className: "grow" }, text),
    );
    function markProcedureDone() {
      if (row.ariaPressed === "true") return;
      row.ariaPressed = "true";
      number.classList.add("chosen");
      number.replaceChildren(icon("check"));
      left -= 1;
      if (left === 0) attempt.finishStep();
    }
    return row;
  });
  attempt.offer({ markProcedureDone: pressing(lines, rows) });
  if (left === 0) attempt.finishStep();
  return el("div", { className: "rows procedure" }, rows);
}

function questionStep(
  { question, options, explanation }: NonNullable<PracticalStep["mcq"]>,
  attempt: Attempt,
) {
  const buttons = options.map(({ text }, at) =>
    choice(String.fromCharCode(65 + at), text, () => chooseMcq(at)),
  );
  const explained = el("p", { className: "notice blue reading", role: "status", hidden: true });
  attempt.offer({ chooseMcq: pressing(options, buttons) });
  if (options.length === 0) attempt.finishStep();

  function chooseMcq(chosen: number) {
    markChoices(buttons, buttons[chosen], (at) => options[at]?.correct === true);
    attempt.recordScore({ earned: options[chosen]?.correct ? 1 : 0, max: 1 });
    explained.hidden = !explanation;
    explained.textContent = explanation;
    attempt.finishStep();
  }
  return [
    el("p", { className: "question" }, question),
    el("div", { className: "options" }, buttons),
    explained,
  ];
}

/** Returns an operation that presses the button of the entry with this id. */
const pressing = (entries: { id: string }[], buttons: HTMLElement[]) => (id: string) =>
  buttons[entries.findIndex((entry) => entry.id === id)]?.click();

function result(share: number) {
  return ring(160, share, el("b", { className: "figure" }, `${Math.round(100 * share)}%`));
}
