import { mergeUserStats } from "~/lib/account/user-stats.ts";
import { el } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { saveStudentProfile } from "../save-student-profile.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";

interface Stage {
  id: string;
  label: string;
  line: string;
  /** Classes without it lead to the waitlist. */
  isServed?: true;
}

const WAITLIST = "Coming soon — join the waitlist";

const STAGES: Stage[] = [
  { id: "SS1", label: "SS1", line: "Start building your senior secondary foundation", isServed: true },
  { id: "SS2", label: "SS2", line: "Strengthen your mid-secondary knowledge", isServed: true },
  {
    id: "SS3",
    label: "SS3 — WAEC / JAMB",
    line: "Exam-focused preparation with countdown mode",
    isServed: true,
  },
  { id: "JSS", label: "JSS (Junior Secondary)", line: WAITLIST },
  { id: "Primary", label: "Primary School", line: WAITLIST },
  { id: "Pre-Primary", label: "Pre-Primary / Nursery", line: WAITLIST },
];

showBesidePane(
  plainPane(),
  task(
    true,
    el("p", { className: "label quiet" }, "YOUR JOURNEY"),
    taskHeading(
      ["What class", el("br"), "are you in?"],
      "Select your current level so we can personalise your content and study plan.",
    ),
    el("div", { className: "rows" }, STAGES.map(buildCard)),
    el(
      "p",
      { className: "note" },
      "Greyed stages are not yet available. Tap them to join the waitlist and be first when they launch.",
    ),
  ),
);

function buildCard(stage: Stage) {
  const { label, line, isServed } = stage;
  return el(
    "button",
    { onclick: () => handlePress(stage) },
    el(
      "span",
      { className: isServed ? "grow" : "grow quiet" },
      el("b", { className: "strong" }, label),
      el("span", { className: "note" }, line),
    ),
    !isServed && el("span", { className: "pill" }, "Coming Soon"),
  );
}

async function handlePress({ id, label, isServed }: Stage) {
  if (!isServed) return openPage("waitlist", { stage: label });
  mergeUserStats({ educationStage: id });
  if (id === "SS3") return openPage("examTrack", { stage: id });
  await saveStudentProfile("education-stage", {
    gradeLevel: id,
    examTrack: false,
    examTypes: [],
    examDate: null,
  });
  openPage("setup", { stage: id, examTrack: "no" });
}
