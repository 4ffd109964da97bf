import {
  COMPULSORY_SUBJECT,
  canProceedFromSubjects,
  getSubjectCap,
  SUBJECTS_DB,
  toggleSubject,
} from "~/lib/onboarding/onboarding-config.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { toast } from "../../../../shared/components/ui/toast.ts";
import type { SetupChoice } from "./choice.ts";
import { examBoxes } from "./exam-boxes.ts";
import { nextButton, type StepNavigation, step } from "./step.ts";

export function subjectsStep(choice: SetupChoice, isOnExamTrack: boolean, navigation: StepNavigation) {
  const next = nextButton();
  const count = el("span", { className: "pill", role: "status" });
  const core = el("div", { className: "subjects" });
  const elsewhere = el("div", { className: "subjects" });
  const outsideScope = el(
    "details",
    {},
    el(
      "summary",
      { className: "line" },
      el(
        "span",
        { className: "grow" },
        el("b", { className: "strong" }, "Add Outside Scope"),
        el("span", { className: "note" }, "Subject from other depts"),
      ),
      icon("chevron-down", "quiet"),
    ),
    elsewhere,
  );
  // Students who already have more subjects than the limit keep them.
  let most = choice.subjects.length;
  const cap = () => Math.max(getSubjectCap(isOnExamTrack, choice.department), most);
  drawSubjects();

  /** Resets the subjects after the student has chosen another department. */
  function buildSubjectsGrid() {
    choice.subjects = [COMPULSORY_SUBJECT];
    most = 0;
    drawSubjects();
  }
  function drawSubjects() {
    if (!choice.department) return;
    const offered = SUBJECTS_DB[choice.department];
    const others = choice.subjects.filter((name) => ![COMPULSORY_SUBJECT, ...offered.core].includes(name));
    fill(core, compulsoryCard(), offered.core.map(subjectCard));
    fill(elsewhere, [...new Set([...offered.electives, ...others])].map(subjectCard));
    outsideScope.open = others.length > 0;
    validateStep3();
  }
  function subjectCard(name: string) {
    const card = el(
      "button",
      {
        type: "button",
        className: "chip",
        ariaPressed: String(choice.subjects.includes(name)),
        onclick: toggle,
      },
      name,
    );
    function toggle() {
      const chosen = toggleSubject(name, choice.subjects, cap());
      if (chosen === choice.subjects) {
        const whose = isOnExamTrack ? "JAMB" : "your department";
        return toast(`Maximum ${cap()} subjects for ${whose}. Deselect one first.`);
      }
      choice.subjects = chosen;
      card.ariaPressed = String(chosen.includes(name));
      validateStep3();
    }
    return card;
  }
  function validateStep3() {
    const held = choice.subjects.length;
    next.disabled = !canProceedFromSubjects(held, cap());
    count.textContent = `${held}/${cap()} Selected`;
    count.classList.toggle("right", held === cap());
  }
  const element = step(
    isOnExamTrack ? "Exam Goals & Subjects" : "Your Subjects",
    isOnExamTrack ? "Select exams you are preparing for." : "Pick your full department curriculum.",
    navigation,
    next,
    isOnExamTrack && examBoxes(),
    el("div", { className: "line" }, el("h2", { className: "lead grow" }, "Pick 3 Core Subjects"), count),
    core,
    outsideScope,
  );
  return { element, buildSubjectsGrid };
}

const compulsoryCard = () =>
  el("span", { className: "chip compulsory" }, COMPULSORY_SUBJECT, el("small", {}, "Compulsory"));
