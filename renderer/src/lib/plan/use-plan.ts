import { useEffect, useMemo, useState } from "react";
import { getPlanSubjects } from "../account/user-stats.ts";
import { tell } from "../tell.ts";
import { useToday } from "../use-clock.ts";
import { useFlashcardsDueList } from "../use-question-bank.ts";
import { acceptAgain, decline } from "./declined-tasks.ts";
import { getExamInfo } from "./exam-info.ts";
import { type DueCards, refreshPlan } from "./refresh-plan.ts";
import type { StudyRoutine } from "./schedule.ts";
import { loadStudyPlan } from "./study-routine.ts";
import { manualTask, type StudyTask, saveTasks } from "./study-tasks.ts";
import type { PlanRefresh } from "./updated-plan.ts";

/**
 * Returns the student's plan, refreshed when the page opens, when the day changes and when the due flashcards change. The
 * page keeps its own copy of the tasks, so that a change stays visible even if it can't be saved.
 */
export function usePlan() {
  const today = useToday();
  const { subjects, exam, routine } = useMemo(() => readRecords(today), [today]);
  const dueList = useFlashcardsDueList(subjects);
  const due = dueList.data;
  const [plan, setPlan] = useState<PlanRefresh>();

  // Not `data`: without a question bank there is never any, and the plan works without it.
  const isWaiting = dueList.isLoading;
  useEffect(() => {
    if (isWaiting) return;
    let isNewest = true;
    void refreshPlan(subjects, due, getExamInfo(), routine).then((refresh) => isNewest && setPlan(refresh));
    return () => {
      isNewest = false;
    };
  }, [isWaiting, subjects, due, routine]);

  const { tasks, overflow } = plan ?? NO_PLAN;
  const change = (changed: StudyTask[]) => {
    setPlan({ overflow, tasks: changed });
    if (saveTasks(changed)) return;
    tell.warning("Your plan can't be stored: the storage Vazuzevu uses here is full.", { id: "plan" });
  };
  return {
    subjects,
    exam,
    routine,
    due: due ?? NONE_DUE,
    isBuilt: plan !== undefined,
    tasks,
    overflow,
    add: (title: string, day: string) => change([...tasks, manualTask(title, day, Date.now())]),
    update({ id, dueDate, chosenDay }: StudyTask, fields: Partial<StudyTask>) {
      const isMoved = fields.dueDate !== undefined && fields.dueDate !== dueDate;
      const changed = { ...fields, chosenDay: isMoved ? undefined : chosenDay };
      change(tasks.map((task) => (task.id === id ? { ...task, ...changed } : task)));
    },
    remove(removed: StudyTask) {
      decline(removed);
      change(tasks.filter(({ id }) => id !== removed.id));
    },
    /** Puts a removed task back in its place. */
    restore(task: StudyTask, place: number) {
      acceptAgain(task);
      change(tasks.toSpliced(place, 0, task));
    },
  };
}

export type Plan = ReturnType<typeof usePlan>;

const NONE_DUE: DueCards = [];
const NO_PLAN: PlanRefresh = { tasks: [], overflow: 0 };

function readRecords(today: Date) {
  const { activeDays, goalHours } = loadStudyPlan();
  const routine: StudyRoutine = { studyDays: activeDays, dailyMinutes: Math.round(60 * goalHours) };
  return { subjects: getPlanSubjects(), exam: getExamInfo(today), routine };
}
