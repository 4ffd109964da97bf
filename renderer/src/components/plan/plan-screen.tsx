import "./plan.css";
import { useState } from "react";
import { todayIso } from "#common/calendar-days.ts";
import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { Page, PageHeader } from "~/components/page-layout.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { formatMinutes, type PlanView } from "~/lib/plan/plan-view.ts";
import type { StudyRoutine } from "~/lib/plan/schedule.ts";
import { usePlan } from "~/lib/plan/use-plan.ts";
import { useClock } from "~/lib/use-clock.ts";
import { counted } from "~/lib/words/counted.ts";
import { PlanDays } from "./plan-days.tsx";
import { PlanFigures } from "./plan-figures.tsx";
import { PlanSummary } from "./plan-summary.tsx";
import { PlanTasks } from "./plan-tasks.tsx";

export function PlanScreen() {
  const plan = usePlan();
  const today = useClock(todayIso);
  const [chosenDay, setChosenDay] = useState(today);
  // The page may have been open since yesterday.
  const hasPassed = chosenDay < today;
  const day = hasPassed ? today : chosenDay;
  const [view, setView] = useState<PlanView>("day");

  function showDay(chosen: string) {
    setChosenDay(chosen);
    setView("day");
  }
  return (
    <Page width="wide">
      <div className="plan-columns">
        <PageHeader
          title="Plan"
          className="mb-3.5!"
          description={`Planned around your routine: ${routineInWords(plan.routine)}.`}
          actions={
            <Action kind="secondary" compact href={pathTo("study-plan")}>
              Study routine
            </Action>
          }
        />
        <div className="min-w-0">
          <PlanFigures plan={plan} today={today} />
          {plan.overflow > 0 && <OverflowNotice count={plan.overflow} />}
          <PlanDays plan={plan} today={today} shown={view === "day" ? day : null} onShow={showDay} />
          <PlanTasks plan={plan} today={today} day={day} view={view} onView={setView} />
        </div>
        <PlanSummary plan={plan} />
      </div>
    </Page>
  );
}

function routineInWords({ dailyMinutes, studyDays }: StudyRoutine) {
  const isEveryDay = studyDays.length === 0 || studyDays.length === 7;
  const days = isEveryDay ? "every day" : `${counted(studyDays.length, "day")} a week`;
  return `${formatMinutes(dailyMinutes)} a day, ${days}`;
}

const OverflowNotice = ({ count }: { count: number }) => (
  <p className="card warm mt-3.5">
    {counted(count, "task")} did not fit your routine in the next two weeks and {count === 1 ? "was" : "were"}{" "}
    put on the last study day.{" "}
    <Link to={pathTo("study-plan")} className="link">
      Add study days or time
    </Link>{" "}
    or move some yourself.
  </p>
);
