import { todayIso } from "#common/calendar-days.ts";
import { EXAM_NAMES } from "~/lib/account/exam-tracks.ts";
import { el } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { pills } from "../../../shared/components/ui/pills.ts";
import { saveStudentProfile } from "../save-student-profile.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";
import { sittingsAfter } from "./sittings.ts";

const stage = new URLSearchParams(location.search).get("stage") ?? "";
const exam = pills("Exam", EXAM_NAMES, "JAMB");
const sittings = new Map(sittingsAfter(todayIso()));
const months = [...sittings.keys()];
const month = pills("When?", months, months[0]);

showBesidePane(
  plainPane(),
  task(
    false,
    el("p", { className: "label quiet" }, "YOUR JOURNEY"),
    taskHeading(
      ["Which exam are", el("br"), "you preparing for?"],
      "This sets up your exam countdown — you can change it anytime in Settings.",
    ),
    exam.element,
    month.element,
    el("button", { className: "action primary", onclick: goOn }, "Continue"),
  ),
);

async function goOn() {
  const examType = exam.chosen();
  const examDate = sittings.get(month.chosen()) ?? "";
  await saveStudentProfile("exam-track", {
    gradeLevel: stage || null,
    examTrack: true,
    examTypes: [examType],
    examDate,
  });
  openPage("setup", { stage, examTrack: "yes", examType, examDate });
}
