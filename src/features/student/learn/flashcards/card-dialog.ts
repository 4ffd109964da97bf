import { messageOf } from "#common/failure.ts";
import { el } from "../../../../core/element.ts";
import { field } from "../../../../shared/components/ui/field.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";

/** Asks for a new card of the student's own. Only its two buttons close it, so that no input is lost by mistake. */
export function cardDialog(save: (front: string, back: string) => void) {
  const front = textField("e.g. Newton's Second Law");
  const back = textField("e.g. F = ma");
  const box = el(
    "dialog",
    {
      className: "dialog creator",
      ariaLabel: "Add New Flashcard",
      onkeydown(press) {
        if (press.key === "Escape") press.preventDefault();
      },
    },
    el("h2", { className: "title" }, "Add New Flashcard"),
    el("div", { className: "fields" }, field("Question (Front)", front), field("Answer (Back)", back)),
    el(
      "div",
      { className: "line answers" },
      el("button", { className: "action", onclick: close }, "Cancel"),
      el("button", { className: "action primary", onclick: saveCard }, "Save Card"),
    ),
  );
  document.body.append(box);

  function close() {
    box.close();
    front.value = "";
    back.value = "";
  }
  function saveCard() {
    const sides = [front.value.trim(), back.value.trim()] as const;
    if (sides.includes("")) return void say("Please fill both sides of the card.");
    try {
      save(...sides);
      close();
    } catch (failure) {
      void say(messageOf(failure));
    }
  }
  return { open: () => box.showModal(), close, saveCard };
}

const textField = (placeholder: string) => el("textarea", { className: "input", rows: 3, placeholder });
