import type { StudyTask } from "./study-tasks.ts";

/**
 * Work that is finished before its day can be planned for that day once more, under the same id. Then one task
 * would be ticked and deleted with the other, and only one of them would earn XP.
 */
export function toldApart(tasks: StudyTask[]) {
  const ids = new Set<string>();
  return tasks.map((task) => {
    let id = task.id;
    for (let copy = 2; ids.has(id); copy++) id = `${task.id}-${copy}`;
    ids.add(id);
    return { ...task, id };
  });
}
