import { DAY_MS, localDayIso } from "#common/calendar-days.ts";
import { bridge } from "../bridge.ts";
import { learningLive } from "../flags.ts";
import { type Mastery, readMastery } from "../readiness/prep-score.ts";
import { withoutDeclined } from "./declined-tasks.ts";
import type { ExamInfo } from "./exam-info.ts";
import { buildPlanCandidates, type PlanCandidate, signatureOf } from "./plan-candidates.ts";
import { loadByDay, type StudyRoutine, scheduleCandidates } from "./schedule.ts";
import { ESTIMATE, loadTasks, type StudyTask, saveTasks } from "./study-tasks.ts";
import { getMarkedTopics } from "./syllabus-coverage.ts";
import { toldApart } from "./told-apart.ts";

export interface PlanRefresh {
  tasks: StudyTask[];
  /** How many new tasks found no room in the next two weeks. */
  overflow: number;
}

/** Cards to review, by subject. */
export type DueCards = { subject: string; due: number }[];

const STALE_AFTER_MS = 21 * DAY_MS;

/** Brings the automatic part of the plan up to date with what the student knows; the rest stays theirs. */
export async function refreshPlan(
  subjects: string[],
  due: DueCards,
  exam: ExamInfo | null,
  routine: StudyRoutine,
): Promise<PlanRefresh> {
  const candidates = bridge() && subjects.length > 0 && (await readCandidates(subjects, due, exam));
  // From here on nothing waits: what the student changed meanwhile is part of the list.
  const now = new Date();
  const before = loadTasks();
  const fresh = before.filter((task) => !isStale(task, now.getTime()));
  const refresh = candidates
    ? mergePlanCandidates(fresh, candidates, routine, now)
    : { tasks: fresh, overflow: 0 };
  if (isChanged(before, refresh.tasks)) saveTasks(refresh.tasks);
  return refresh;
}

async function readCandidates(subjects: string[], due: DueCards, exam: ExamInfo | null) {
  const mastery = await readMastery().catch((): Mastery => new Map());
  const signals = subjects.map(async (subject) => ({
    subject,
    universe:
      (await bridge()
        ?.query.getSkillUniverse(subject)
        .catch(() => [])) ?? [],
    marked: getMarkedTopics(subject),
    flashcardsDue: learningLive() ? (due.find((cards) => cards.subject === subject)?.due ?? 0) : 0,
  }));
  return buildPlanCandidates(await Promise.all(signals), mastery, exam, Date.now(), withoutDeclined);
}

/** Proposals that the student left alone for three weeks make room for others. */
const isStale = (task: StudyTask, now: number) => isUntouched(task) && task.createdAt < now - STALE_AFTER_MS;

const isUntouched = ({ source, completed, edited }: StudyTask) => source === "auto" && !completed && !edited;

const isChanged = (before: StudyTask[], after: StudyTask[]) =>
  before.length !== after.length || before.some((task, place) => task !== after[place]);

/** Adds what the list doesn't hold yet, each on its day. */
function mergePlanCandidates(
  tasks: StudyTask[],
  candidates: PlanCandidate[],
  routine: StudyRoutine,
  now: Date,
): PlanRefresh {
  const today = localDayIso(now);
  const proposed = new Map(candidates.map((candidate) => [signatureOf(candidate), candidate]));
  const current = tasks
    .filter((task) => !isMockOfThePast(task, proposed))
    .map((task) => renewed(task, proposed.get(task.signature ?? "")));
  const known = new Map(current.map((task) => [task.signature, task]));
  const isNew = (signature: string) => {
    const task = known.get(signature);
    return !task || (task.completed && !task.edited && task.dueDate !== today);
  };
  const added = [...proposed].filter(([signature]) => isNew(signature));
  if (added.length === 0) return { tasks: current, overflow: 0 };

  const items = added.map(([key, { kind, offsetDays, pinned }]) => ({
    key,
    minutes: ESTIMATE[kind],
    offsetDays,
    pinned,
  }));
  // What belongs to its day takes its time there first, so that the rest doesn't overfill it.
  const pinnedFirst = items.toSorted((one, other) => Number(other.pinned ?? 0) - Number(one.pinned ?? 0));
  const { dates, overflow } = scheduleCandidates(pinnedFirst, routine, today, loadByDay(current));
  const placed = added.map(([signature, candidate]) =>
    taskOf(candidate, signature, dates.get(signature) ?? today, now.getTime()),
  );
  return { tasks: toldApart([...current, ...placed]), overflow: overflow.length };
}

/** The examination is over or has another day now, and the plan would go on counting the days to it. */
const isMockOfThePast = (task: StudyTask, proposed: ReadonlyMap<string, PlanCandidate>) =>
  isUntouched(task) && task.kind === "exam" && !proposed.has(task.signature ?? "");

/** These titles count days or cards, which change while the task waits. */
function renewed(task: StudyTask, candidate: PlanCandidate | undefined): StudyTask {
  const isCounting = task.kind === "exam" || task.kind === "flashcards";
  if (!candidate || !isCounting || !isUntouched(task)) return task;
  const { title, priority } = candidate;
  return task.title === title && task.priority === priority ? task : { ...task, title, priority };
}

const taskOf = (candidate: PlanCandidate, signature: string, day: string, now: number): StudyTask => ({
  id: `auto-${signature}-${day}`,
  title: candidate.title,
  subject: candidate.subject,
  priority: candidate.priority,
  dueDate: day,
  completed: false,
  source: "auto",
  kind: candidate.kind === "exam" || candidate.kind === "flashcards" ? candidate.kind : "practice",
  signature,
  skillId: ["revise", "study", "drill"].includes(candidate.kind) ? candidate.ref : null,
  estimatedMins: ESTIMATE[candidate.kind],
  reason: candidate.reason,
  createdAt: now,
});
