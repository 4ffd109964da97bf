import { CircleCheck } from "lucide-react";
import { Link } from "~/components/link.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { tasksDueToday } from "~/lib/plan/study-tasks.ts";
import { usePlan } from "~/lib/plan/use-plan.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { useToday } from "~/lib/use-clock.ts";

const MAX_SHOWN = 4;

export function TodaysTasksCard() {
  // Also updates the stored tasks: what was left yesterday is due today.
  const { isBuilt } = usePlan();
  const plan = useStored(stored.studyTasks);
  const tasks = tasksDueToday(plan, useToday());
  const open = tasks.filter(({ completed }) => !completed);
  return (
    <section className="card">
      <header className="flex items-baseline justify-between gap-4">
        <h2 className="strong">Today's Tasks</h2>
        <Link to={pathTo("plan")} className="link">
          Open Plan
        </Link>
      </header>
      {tasks.length === 0 && (
        <NoTasks isBuilt={isBuilt} isFreeDay={plan.some(({ completed }) => !completed)} />
      )}
      {tasks.length > 0 && (
        <p className="note">
          {open.length} of {tasks.length} remaining today
        </p>
      )}
      {tasks.length > 0 && open.length === 0 && (
        <p className="mt-2 flex items-center gap-2">
          <CircleCheck size={20} className="text-success" /> All done for today
        </p>
      )}
      {open.length > 0 && (
        <ul className="mt-3 grid grid-cols-1 gap-2.5">
          {open.slice(0, MAX_SHOWN).map(({ id, title }) => (
            <li key={id} className="flex items-center gap-3">
              <i className="checkbox" />
              <span className="truncate" title={title}>
                {title}
              </span>
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

function NoTasks({ isBuilt, isFreeDay }: { isBuilt: boolean; isFreeDay: boolean }) {
  if (!isBuilt) return <p className="note">Building your plan…</p>;
  if (isFreeDay) return <p className="note">Nothing planned for today</p>;
  return (
    <>
      <p className="mt-1">No tasks yet</p>
      <p className="note">Open Plan to auto-build today's schedule from your weak topics and exam date.</p>
    </>
  );
}
