import { isSetupComplete } from "~/lib/session/session.ts";
import { db } from "../../../core/db/db.ts";
import { showBesidePane, task } from "../start-frame.ts";
import { choiceBefore, nothingChosen } from "./setup/choice.ts";
import { departmentStep } from "./setup/department-step.ts";
import { finishStep } from "./setup/finish-step.ts";
import { installAndSave } from "./setup/install-and-save.ts";
import { planStep } from "./setup/plan-step.ts";
import { profileStep } from "./setup/profile-step.ts";
import { stepList } from "./setup/step-list.ts";
import { subjectsStep } from "./setup/subjects-step.ts";

const query = new URLSearchParams(location.search);
const stage = query.get("stage") ?? "";
const isOnExamTrack = query.has("examTrack") ? query.get("examTrack") !== "no" : await isOnExamTrackSoFar();

const choice = isSetupComplete() ? choiceBefore() : nothingChosen();
const subjects = subjectsStep(choice, isOnExamTrack, navigationFrom(2));
const finish = finishStep((onProgress) => installAndSave(choice, { stage, isOnExamTrack }, onProgress));
const steps = [
  profileStep(choice, { goOn: () => nextStep(1) }),
  departmentStep(choice, navigationFrom(1), subjects.buildSubjectsGrid),
  subjects.element,
  planStep(choice, navigationFrom(3)),
  finish.element,
];
const { list, narrow, showStep } = stepList();

showBesidePane(list, task(true, narrow, steps));
nextStep(0);

function nextStep(current: number) {
  for (const [place, step] of steps.entries()) step.hidden = place !== current;
  showStep(current);
  steps[current]?.querySelector<HTMLElement>("input:not([type=file])")?.focus();
  if (current === steps.length - 1) void finish.startDownload();
}

function navigationFrom(step: number) {
  return { goOn: () => nextStep(step + 1), goBack: () => nextStep(step - 1) };
}

/**
 * Returns whether the student prepares for examinations. True if nothing was chosen yet: signing in to an account
 * marks the set-up as complete without asking.
 */
async function isOnExamTrackSoFar() {
  if (!isSetupComplete()) return true;
  try {
    await db.init();
    const { examTrack, department } = db.getStudentProfile();
    return examTrack || !department;
  } catch {
    return true;
  }
}
