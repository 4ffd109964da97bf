import { messageOf } from "#common/failure.ts";
import { db } from "../../../../core/db/db.ts";
import { el } from "../../../../core/element.ts";

/** By class; another one begins like the first. */
const LEARN_COPY: Record<string, string> = { SS1: "FOUNDATION JOURNEY", SS2: "BUILDING MOMENTUM" };

interface Parts {
  countdown: HTMLElement;
  learning: HTMLElement;
  metrics: HTMLElement;
}

/** Who prepares for no examination has no countdown: the next lesson is what the page is about. */
export async function applyExamTrackMode({ countdown, learning, metrics }: Parts) {
  try {
    await db.init();
    const { examTrack, gradeLevel } = db.getStudentProfile();
    countdown.hidden = !examTrack;
    if (examTrack) return;
    learning.classList.add("panel");
    learning.prepend(el("p", { className: "label" }, LEARN_COPY[gradeLevel ?? ""] ?? LEARN_COPY.SS1));
    metrics.classList.add("compact-metrics");
  } catch (failure) {
    console.warn("[home] Could not read student_profile, defaulting to exam mode:", messageOf(failure));
  }
}
