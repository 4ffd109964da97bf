import { changedAtIso } from "#common/changed-at.ts";
import { isRecord } from "#common/is-record.ts";
import { stored } from "~/lib/storage/stored.ts";
import { writeOrEvict } from "../history/write-or-evict.ts";

/** The student's answers to a written paper, which they mark themselves. */
export interface TheoryAttempt {
  /** Keyed by question id. */
  answers: Record<string, string>;
  /** Keyed by question id; true if the student marked the answer as correct. */
  selfMarked: Record<string, boolean>;
  /** Ids of the questions whose marking scheme was shown, in that order. */
  revealed: string[];
  /** Empty if never saved. */
  updatedAt: string;
}

/** Returns a key such as "theory_attempt_physics_waec_2019_p2". */
export const attemptKey = (subject: string, examBody: string, year: string, paper: number) =>
  `theory_attempt_${subject}_${examBody}_${year}_p${paper}`.toLowerCase().replace(/\s+/g, "-");

export const loadAttempt = (key: string) => attemptIn(stored.theoryAttempt(key).read());

function attemptIn({ answers, selfMarked, revealed, updatedAt }: Partial<TheoryAttempt>): TheoryAttempt {
  return {
    answers: textsIn(answers),
    selfMarked: isRecord(selfMarked) ? selfMarked : {},
    revealed: Array.isArray(revealed) ? revealed : [],
    updatedAt: updatedAt ?? "",
  };
}

/** Saves the attempt and returns it with its new time. `isStored` is false if the storage is full. */
export function saveAttempt(key: string, attempt: TheoryAttempt) {
  const place = stored.theoryAttempt(key);
  const saved = { ...attempt, updatedAt: changedAtIso(place.read().updatedAt, new Date()) };
  return { attempt: saved, isStored: writeOrEvict(() => place.write(saved)) };
}

/** Joins two copies. Each question keeps its later text together with its mark, unless that text is empty. */
export function joinAttempts(one: Partial<TheoryAttempt>, other: Partial<TheoryAttempt>): TheoryAttempt {
  const [here, there] = [attemptIn(one), attemptIn(other)];
  const [earlier, later] = here.updatedAt < there.updatedAt ? [here, there] : [there, here];
  const hasText = ({ answers }: TheoryAttempt, id: string) => Boolean(answers[id]?.trim());
  const join = <Value>(before: Record<string, Value>, now: Record<string, Value>) =>
    Object.fromEntries([
      ...Object.entries(before).filter(([id]) => !hasText(later, id)),
      ...Object.entries(now).filter(([id]) => hasText(later, id) || !hasText(earlier, id)),
    ]);
  return {
    answers: join(earlier.answers, later.answers),
    selfMarked: join(earlier.selfMarked, later.selfMarked),
    revealed: [...new Set([...earlier.revealed, ...later.revealed])],
    updatedAt: later.updatedAt,
  };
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
