import type { StudyTask } from "./study-tasks.ts";

/**
 * Makes task ids unique. A task that is finished early may be planned for the same day again, under the
 * same id: ticking or deleting one would then change both, and only one would earn XP.
 */
export function withUniqueIds(tasks: StudyTask[]) {
  const ids = new Set<string>();
  return tasks.map((task) => {
    let id = task.id;
    for (let copy = 2; ids.has(id); copy++) id = `${task.id}-${copy}`;
    ids.add(id);
    return { ...task, id };
  });
}
