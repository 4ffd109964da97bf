import { changedAtIso } from "#common/changed-at.ts";
import { isRecord } from "#common/is-record.ts";
import { stored } from "~/lib/storage/stored.ts";
import { withRoom } from "../history/storage-room.ts";

/** The student's work on one written paper, which they mark themselves. */
export interface TheoryAttempt {
  /** By question id. */
  answers: Record<string, string>;
  /** By question id: true for an answer that the student marked correct. */
  selfMarked: Record<string, boolean>;
  /** The questions whose marking scheme has been shown, in that order. */
  revealed: string[];
  /** Empty when never saved. */
  updatedAt: string;
}

/** "theory_attempt_physics_waec_2019_p2" */
export const attemptKey = (subject: string, examBody: string, year: string, paper: number) =>
  `theory_attempt_${subject}_${examBody}_${year}_p${paper}`.toLowerCase().replace(/\s+/g, "-");

export function loadAttempt(key: string): TheoryAttempt {
  const { answers, selfMarked, revealed, updatedAt } = stored.theoryAttempt(key).read();
  return {
    answers: textsIn(answers),
    selfMarked: isRecord(selfMarked) ? selfMarked : {},
    revealed: Array.isArray(revealed) ? revealed : [],
    updatedAt: updatedAt ?? "",
  };
}

/** The page goes on with the answered attempt in any case; `isStored` is false when the storage is full. */
export function saveAttempt(key: string, attempt: TheoryAttempt) {
  const place = stored.theoryAttempt(key);
  const saved = { ...attempt, updatedAt: changedAtIso(place.read().updatedAt, new Date()) };
  return { attempt: saved, isStored: withRoom(() => place.write(saved)) };
}

const textsIn = (answers: unknown) =>
  Object.fromEntries(
    Object.entries(isRecord(answers) ? answers : {}).filter(
      (entry): entry is [string, string] => typeof entry[1] === "string",
    ),
  );

export const countAttempted = ({ answers }: TheoryAttempt) =>
  Object.values(answers).filter((answer) => answer.trim() !== "").length;

export const countSelfMarked = ({ selfMarked }: TheoryAttempt) =>
  Object.values(selfMarked).filter(Boolean).length;
