import type { LessonDoc } from "#common/learn/documents.ts";
import { estimateMinutes } from "#common/learn/lesson-minutes.ts";
import { verdict } from "../readiness/learner-model.ts";
import { type Learner, skillsVerdict } from "./learner.ts";

/** An entry in today's session. */
export type SessionItem = { title: string; reason: string; minutes: number } & (
  | { type: "review"; count: number }
  | { type: "resume" | "repair" | "lesson"; lessonId: string }
);

export interface SessionInput {
  /** In teaching order. */
  docs: LessonDoc[];
  learner: Learner;
  now: number;
  /** Time for the session. The last entry may exceed it. */
  minutes: number;
  /** Length of the whole review queue. */
  due: number;
  started: Set<string>;
  finished: Set<string>;
  /** Most recently used first. */
  inProgress?: { lessonId: string; stepTitle: string }[];
}

type LessonInput = Omit<SessionInput, "due" | "minutes">;

const REPAIR_MINUTES = 8;
const SOLID_SHARE = 0.75;
/** Minutes that must be left to start a lesson. */
const LESSON_NEEDS = 5;

/** Plans a session: due reviews, then an unfinished lesson, one to repeat, and the next new one. */
export const buildSession = (input: SessionInput) => sessionOf(input, lessonRows(input));

/** Returns as many entries as there is time for. `lessons` comes from `lessonRows`. */
export function sessionOf({ due, minutes }: Pick<SessionInput, "due" | "minutes">, lessons: SessionItem[]) {
  const session: SessionItem[] = [];
  let left = minutes;
  for (const item of [...review(due, minutes), ...lessons]) {
    if (left <= 0 || (item.type === "lesson" && left < LESSON_NEEDS)) continue;
    session.push(item);
    left -= item.minutes;
  }
  return session;
}

/**
 * Returns the lessons that a session may contain, chosen from `among`. They don't depend on the minutes available, so
 * they can be cached.
 */
export const lessonRows = (input: LessonInput, among = input.docs) =>
  [resume, repair, nextLesson].flatMap((choose) => choose(input, among) ?? []);

/**
 * Plans a new session, but leaves valid entries where they are, as the student may be about to click one, and only
 * updates their figures. Others may be outdated, such as a lesson that was finished on another computer.
 */
export function renewSession(shown: SessionItem[], input: SessionInput) {
  const fresh = buildSession(input);
  const renewed = shown.flatMap(
    (row) => updated(row, input) ?? fresh.filter(({ type }) => type === row.type),
  );
  return [...renewed, ...fresh.filter(({ type }) => !renewed.some((row) => row.type === type))];
}

/** Returns undefined if the entry is no longer valid. */
function updated(row: SessionItem, input: SessionInput) {
  const offered =
    row.type === "review"
      ? review(input.due, input.minutes)
      : lessonRows(
          input,
          input.docs.filter(({ id }) => id === row.lessonId),
        );
  return offered.find(({ type }) => type === row.type);
}

/** Tells the student how much is due. */
export const dueReason = (due: number) =>
  due === 1 ? "1 thing is due before you forget it" : `${due} things are due before you forget them`;

function review(due: number, minutes: number): SessionItem[] {
  if (due === 0) return [];
  const count = Math.min(due, Math.max(3, minutes));
  const title = "Review what you have learned";
  return [
    { type: "review", title, reason: dueReason(due), minutes: Math.max(1, Math.round(0.4 * count)), count },
  ];
}

function resume({ inProgress = [] }: LessonInput, among: LessonDoc[]): SessionItem | undefined {
  for (const { lessonId, stepTitle } of inProgress) {
    const doc = among.find(({ id }) => id === lessonId);
    if (!doc) continue;
    const minutes = Math.max(3, Math.round(estimateMinutes(doc) / 2));
    return { type: "resume", lessonId, title: doc.title, reason: `You stopped at “${stepTitle}”`, minutes };
  }
}

function repair({ finished, learner, now }: LessonInput, among: LessonDoc[]): SessionItem | undefined {
  for (const { id, title, skills } of among) {
    if (!finished.has(id)) continue;
    const { standing, right, of } = skillsVerdict(
      skills.map((skill) => skill.id),
      learner,
      now,
    );
    if (standing !== "learning" || of === 0 || right / of >= SOLID_SHARE) continue;
    const reason = `You got ${right} of ${of} on your own`;
    return { type: "repair", lessonId: id, title, reason, minutes: REPAIR_MINUTES };
  }
}

/**
 * Picks the first lesson whose prerequisites the student knows. If there is none, picks the first lesson and names
 * what it builds on.
 */
function nextLesson(input: LessonInput, among: LessonDoc[]): SessionItem | undefined {
  const open = among.filter(({ id }) => !input.started.has(id));
  const missing = missingPrerequisites(input);
  const doc = open.find((lesson) => missing(lesson).length === 0) ?? open[0];
  if (!doc) return undefined;
  const [prerequisite] = missing(doc);
  const reason = prerequisite ? `Builds on ${prerequisite}` : "Next in your order";
  return { type: "lesson", lessonId: doc.id, title: doc.title, reason, minutes: estimateMinutes(doc) };
}

/** Returns a function that lists the prerequisites of a lesson that the student doesn't know yet, by title. */
function missingPrerequisites({ docs, learner, now }: LessonInput) {
  const titles = new Map(docs.flatMap(({ skills }) => skills.map(({ id, title }) => [id, title] as const)));
  return ({ skills }: LessonDoc) => {
    const own = new Set(skills.map(({ id }) => id));
    const required = new Set(skills.flatMap(({ requires = [] }) => requires));
    return [...required].flatMap((skill) => {
      const title = titles.get(skill);
      const isMissing = ["new", "learning"].includes(verdict(learner.skills.get(skill), now).standing);
      return title !== undefined && !own.has(skill) && isMissing ? title : [];
    });
  };
}
