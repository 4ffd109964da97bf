import { Action } from "~/components/action.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { PlanView } from "~/lib/plan/plan-view.ts";

const EMPTY = {
  done: ["Nothing completed yet", "Tasks you finish show here."],
  ahead: ["Nothing coming up", "Generated work lands on your study days as it is needed."],
  day: ["Nothing planned for this day", "Add a task above, or pick another day."],
  new: ["No subjects yet", "Download a subject and the plan proposes topics from its syllabus."],
};

export function PlanEmptyState({ view, hasSubjects }: { view: PlanView; hasSubjects: boolean }) {
  const isNew = view === "day" && !hasSubjects;
  const [title, text] = EMPTY[isNew ? "new" : view];
  return (
    <div className="panel">
      <h3 className="strong">{title}</h3>
      <p>{text}</p>
      {isNew && (
        <Action kind="secondary" compact href={pathTo("subject-manager")} className="mt-2.5">
          Open Subject Manager
        </Action>
      )}
    </div>
  );
}
