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
import { withUniqueIds } from "./unique-ids.ts";

export interface PlanRefresh {
  tasks: StudyTask[];
  /** Number of new tasks that didn't fit into the next two weeks. */
  overflow: number;
}

/** Number of flashcards to review in each subject. */
export type DueCards = { subject: string; due: number }[];

const STALE_AFTER_MS = 21 * DAY_MS;

/**
 * Updates the automatic tasks from the student's results. Tasks that the student wrote or edited stay as
 * they are. `due` is undefined if the flashcards couldn't be counted.
 */
export async function refreshPlan(
  subjects: string[],
  due: DueCards | undefined,
  exam: ExamInfo | null,
  routine: StudyRoutine,
): Promise<PlanRefresh> {
  const candidates = bridge() && subjects.length > 0 && (await readCandidates(subjects, due, exam));
  // Read the tasks after the last `await`: the student may have changed them in the meantime.
  const now = new Date();
  const before = loadTasks();
  const fresh = before.filter((task) => !isStale(task, now.getTime()));
  const refresh = candidates
    ? mergePlanCandidates(fresh, candidates, routine, now)
    : { tasks: fresh, overflow: 0 };
  if (isChanged(before, refresh.tasks)) saveTasks(refresh.tasks);
  return refresh;
}

async function readCandidates(subjects: string[], due: DueCards | undefined, exam: ExamInfo | null) {
  const mastery = await readMastery().catch((): Mastery => new Map());
  const hasCards = learningLive() && due !== undefined;
  const reading = subjects.map(async (subject) => ({
    subject,
    universe:
      (await bridge()
        ?.query.getSkillUniverse(subject)
        .catch(() => [])) ?? [],
    marked: getMarkedTopics(subject),
    flashcardsDue: hasCards ? (due.find((cards) => cards.subject === subject)?.due ?? 0) : 0,
  }));
  const signals = await Promise.all(reading);

  function isKnown(kind: string, about: string) {
    if (kind === "exam") return true;
    const signal = signals.find(({ subject }) => subject.toLowerCase() === about);
    if (!signal) return false;
    if (kind === "flashcards") return hasCards;
    // An empty list can also mean that a read failed, or that the subject's content is just being replaced.
    return mastery.size > 0 && signal.universe.length > 0;
  }
  return buildPlanCandidates(signals, mastery, exam, Date.now(), (proposals) =>
    withoutDeclined(proposals, isKnown),
  );
}

/** After three weeks, an untouched proposal makes room for others. */
const isStale = (task: StudyTask, now: number) =>
  isUntouched(task) && (task.createdAt ?? now) < now - STALE_AFTER_MS;

const isUntouched = ({ source, completed, edited }: StudyTask) => source === "auto" && !completed && !edited;

const isChanged = (before: StudyTask[], after: StudyTask[]) =>
  before.length !== after.length || before.some((task, place) => task !== after[place]);

/** Adds proposals that aren't in the list yet, and schedules them. */
function mergePlanCandidates(
  tasks: StudyTask[],
  candidates: PlanCandidate[],
  routine: StudyRoutine,
  now: Date,
): PlanRefresh {
  const today = localDayIso(now);
  const proposed = new Map(candidates.map((candidate) => [signatureOf(candidate), candidate]));
  const current = tasks
    .filter((task) => !isOutdatedMock(task, proposed))
    .map((task) => withCurrentTitle(task, proposed.get(task.signature ?? "")));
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
  // Schedule pinned tasks first: they can't move, so the others must fit around them.
  const pinnedFirst = items.toSorted((one, other) => Number(other.pinned ?? 0) - Number(one.pinned ?? 0));
  const { dates, overflow } = scheduleCandidates(pinnedFirst, routine, today, loadByDay(current));
  const placed = added.map(([signature, candidate]) =>
    taskOf(candidate, signature, dates.get(signature) ?? today, now.getTime()),
  );
  return { tasks: withUniqueIds([...current, ...placed]), overflow: overflow.length };
}

/** True if the exam is over or has moved. The task's title would go on counting days to the old date. */
const isOutdatedMock = (task: StudyTask, proposed: ReadonlyMap<string, PlanCandidate>) =>
  isUntouched(task) && task.kind === "exam" && !proposed.has(task.signature ?? "");

/** Updates titles that count days or cards, which change while the task waits. */
function withCurrentTitle(task: StudyTask, candidate: PlanCandidate | undefined): StudyTask {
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
