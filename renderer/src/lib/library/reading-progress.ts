import { changedAt } from "#common/changed-at.ts";
import { stored } from "../storage/stored.ts";

/** How far the student has come in a note, and where they stopped. */
export interface ReadingProgress {
  /** The furthest point ever reached, 0 to 100. */
  percent: number;
  /** Where the text was scrolled to, in pixels. */
  offset: number;
  completed: boolean;
  /** Epoch milliseconds. */
  updatedAt: number;
}

/** From here on only the last lines are missing. */
const AS_GOOD_AS_READ = 92;

export function getReadingProgress(noteId: string): ReadingProgress | undefined {
  const progress = stored.readingProgress.read();
  return Object.hasOwn(progress, noteId) ? progress[noteId] : undefined;
}

export function saveReadingProgress(noteId: string, percent: number, offset: number) {
  const before = getReadingProgress(noteId);
  const reached = Math.min(100, Math.max(0, Math.round(percent)));
  return save(noteId, {
    percent: Math.max(before?.percent ?? 0, reached),
    offset: Math.max(0, Math.round(offset)),
    completed: before?.completed === true || reached >= AS_GOOD_AS_READ,
  });
}

export const finishReading = (noteId: string) =>
  save(noteId, {
    percent: 100,
    offset: getReadingProgress(noteId)?.offset ?? 0,
    completed: true,
  });

function save(noteId: string, reached: Omit<ReadingProgress, "updatedAt">): ReadingProgress {
  const updatedAt = changedAt(getReadingProgress(noteId)?.updatedAt, Date.now());
  const progress = { ...reached, updatedAt };
  stored.readingProgress.keep({ ...stored.readingProgress.read(), [noteId]: progress });
  return progress;
}
