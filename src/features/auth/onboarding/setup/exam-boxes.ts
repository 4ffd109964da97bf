import { el } from "../../../../core/element.ts";
import { dialog } from "../../../../shared/components/ui/dialog.ts";
import { toast } from "../../../../shared/components/ui/toast.ts";
import { countdown } from "../countdown.ts";

/** The examination that students can prepare for, and those that will follow. */
export function examBoxes() {
  const jamb = examBox("JAMB", () => {
    jamb.box.checked = true;
    toast("JAMB preparation is currently required.");
  });
  jamb.box.checked = true;
  return el(
    "div",
    { className: "line exams", role: "group", ariaLabel: "Exams" },
    jamb.element,
    comingExam("WAEC", "WAEC SSCE"),
    comingExam("NECO", "NECO"),
  );
}

function comingExam(label: string, name: string) {
  const { element, box } = examBox(label, () => {
    box.checked = false;
    showComingSoon(name);
  });
  return element;
}

function examBox(label: string, onchange: () => void) {
  const box = el("input", { type: "checkbox", onchange });
  return { box, element: el("label", { className: "option" }, box, label) };
}

function showComingSoon(exam: string) {
  const untilLaunch = countdown(["Days", "Hours", "Mins"]);
  const closeComingSoon = () => box.close();
  const box = dialog(
    `${exam} is Cooking!`,
    "Our experts are putting the final touches on the verified past questions and AI models for this exam.",
    el("h3", { className: "label launch" }, "Launching In"),
    untilLaunch.element,
    el(
      "div",
      { className: "line answers" },
      el("button", { className: "action", onclick: closeComingSoon }, "Go Back"),
      el("button", { className: "action primary", onclick: closeComingSoon }, "Got it"),
    ),
  );
  box.onclose = () => {
    untilLaunch.stop();
    box.remove();
  };
  box.showModal();
}
