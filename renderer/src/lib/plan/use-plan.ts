import { useEffect, useState } from "react";
import { getPlanSubjects } from "../account/user-stats.ts";
import { tell } from "../tell.ts";
import { useFlashcardsDueList } from "../use-question-bank.ts";
import { acceptAgain, decline } from "./declined-tasks.ts";
import { getExamInfo } from "./exam-info.ts";
import { type DueCards, type PlanRefresh, refreshPlan } from "./refresh-plan.ts";
import type { StudyRoutine } from "./schedule.ts";
import { loadStudyPlan } from "./study-routine.ts";
import { loadTasks, manualTask, type StudyTask, saveTasks } from "./study-tasks.ts";
import { rollOverdueForward } from "./task-completion.ts";

/**
 * Returns the student's plan, refreshed when the page opens and when the due flashcards change. The page
 * keeps its own copy of the tasks, so that a change stays visible even if it can't be saved.
 */
export function usePlan() {
  const [{ subjects, exam, routine }] = useState(readRecords);
  const dueList = useFlashcardsDueList(subjects);
  const due = dueList.data;
  const [plan, setPlan] = useState<PlanRefresh>();

  // Not `data`: without a question bank there is never any, and the plan works without it.
  const isWaiting = dueList.isLoading;
  useEffect(() => {
    if (isWaiting) return;
    let isNewest = true;
    rollOverdueForward(loadTasks());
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
    update: ({ id }: StudyTask, fields: Partial<StudyTask>) =>
      change(tasks.map((task) => (task.id === id ? { ...task, ...fields } : task))),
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

function readRecords() {
  const { activeDays, goalHours } = loadStudyPlan();
  const routine: StudyRoutine = { studyDays: activeDays, dailyMinutes: Math.round(60 * goalHours) };
  return { subjects: getPlanSubjects(), exam: getExamInfo(), routine };
}
