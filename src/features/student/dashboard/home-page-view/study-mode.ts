import { messageOf } from "#common/failure.ts";
import { db } from "../../../../core/db/db.ts";
import { el } from "../../../../core/element.ts";

/** Headings by class. Other classes use the first one. */
const LEARN_COPY: Record<string, string> = { SS1: "FOUNDATION JOURNEY", SS2: "BUILDING MOMENTUM" };

interface Parts {
  countdown: HTMLElement;
  learning: HTMLElement;
  metrics: HTMLElement;
}

/** Hides the countdown and emphasizes the next lesson if the student isn't preparing for an examination. */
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
