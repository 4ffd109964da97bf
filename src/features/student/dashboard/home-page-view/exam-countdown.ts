import { dayInWords } from "#common/calendar-days.ts";
import { examFields, migrateLegacyTracks, nearestTrack } from "~/lib/account/exam-tracks.ts";
import { getPlanSubjects, mergeUserStats, readUserStats } from "~/lib/account/user-stats.ts";
import { getExamCountdown } from "~/lib/home/exam-countdown.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { dateInput } from "../../../../shared/components/ui/date-input.ts";
import { dialog } from "../../../../shared/components/ui/dialog.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { pills } from "../../../../shared/components/ui/pills.ts";

const EXAM_NAMES = ["JAMB", "WAEC", "NECO", "Post UTME", "BECE", "Other"];
const EXAM_TYPES = ["Primary", "Retake", "Mock"];
/** The number turns red if fewer days are left. */
const SOON_DAYS = 30;

const name = el("input", {
  className: "input",
  ariaLabel: "Exam Name",
  placeholder: "Or type custom exam name...",
});
const date = dateInput();
const names = pills("Exam Name", EXAM_NAMES, "JAMB", (chosen) => {
  if (chosen === "Other") name.focus();
  else name.value = chosen;
});
const examModal = dialog(
  "Edit Exam Details",
  "Choose your upcoming exam and set the date so we can count down for you.",
  el(
    "form",
    { className: "fields", noValidate: true, onsubmit: saveExam },
    names.element,
    name,
    pills("Exam Type", EXAM_TYPES, "Primary").element,
    el("label", {}, el("span", { className: "label" }, "Exam Date"), date),
    el("button", { className: "action primary" }, "Save Changes"),
  ),
);

const days = el("div", { className: "line" });

export const examCountdown = el(
  "section",
  { className: "countdown" },
  el(
    "div",
    { className: "line" },
    el("h2", { className: "strong" }, "Exam Countdown"),
    el(
      "button",
      { className: "icon-button", title: "Edit Exam", onclick: () => examModal.showModal() },
      icon("pencil"),
    ),
  ),
  days,
);
updateCountdowns();

function updateCountdowns() {
  const exam = getExamCountdown();
  name.value = exam.isSuggestion ? "" : exam.name;
  date.value = exam.date;
  if (!exam.isSuggestion) names.mark(EXAM_NAMES.includes(exam.name) ? exam.name : "Other");
  fill(
    days,
    el("b", { className: exam.daysLeft < SOON_DAYS ? "figure soon" : "figure" }, exam.daysLeft),
    el(
      "div",
      { className: "note" },
      el("p", {}, "days left"),
      el(
        "p",
        { className: "strong" },
        exam.name,
        exam.isSuggestion && el("span", { className: "pill" }, "Suggested"),
      ),
      el("p", {}, dayInWords(exam.date)),
    ),
  );
}

function saveExam(submission: SubmitEvent) {
  submission.preventDefault();
  examModal.close();
  const [examType, examDate] = [name.value.trim() || names.chosen() || "Exam", date.value];
  if (!examDate) return;
  replaceExam(examType, examDate);
  updateCountdowns();
  // The card only shows the next exam, so without this message the student might think that nothing was saved.
  if (getExamCountdown().name !== examType) void say(`Saved: ${examType} on ${dayInWords(examDate)}.`);
}

/** Replaces the exam on the card and keeps the student's other exams. */
function replaceExam(examType: string, examDate: string) {
  const stats = readUserStats();
  const tracks = migrateLegacyTracks(stats);
  const shown = nearestTrack(tracks);
  const others = tracks.filter((track) => track !== shown && track.examType !== examType);
  const subjects = shown?.subjects ?? getPlanSubjects(stats);
  mergeUserStats(examFields([{ examType, examDate, subjects }, ...others]));
}
