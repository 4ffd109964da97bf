import clsx from "clsx";
import { Flame, Trophy } from "lucide-react";
import { parseDay } from "#common/calendar-days.ts";
import { dayMonthYear } from "#common/dates-and-numbers.ts";
import { Figure } from "~/components/figure.tsx";
import {
  type ActiveDays,
  activeDays,
  bestStreak,
  currentStreak,
  type HeatmapCell,
  heatmapWeeks,
} from "~/lib/practice/history/activity-days.ts";
import { useStudyHistory } from "~/lib/practice/history/use-study-history.ts";

/** The days with study in the last half year. `withoutStreak` is for pages that show the streak elsewhere. */
export function ActivityHeatmap({ withoutStreak = false }) {
  const days = activeDays(useStudyHistory());
  return (
    <section aria-label="Study activity" className="card flex flex-wrap gap-x-9 gap-y-4">
      <div className="min-w-0 flex-1">
        <h2 className="lead">Study activity</h2>
        <p className="note">Every lesson, test and flashcard review from the last six months.</p>
        <DayGrid weeks={heatmapWeeks(days)} />
      </div>
      {!withoutStreak && <Streaks days={days} />}
    </section>
  );
}

function Streaks({ days }: { days: ActiveDays }) {
  const current = currentStreak(days);
  return (
    <dl className="grid content-center gap-4">
      <Figure name="day streak">
        <Flame
          size={24}
          className={current > 0 ? "fill-lamp text-warning-border" : "text-muted-foreground"}
        />
        {current}
      </Figure>
      <Figure name="best ever">
        <Trophy size={24} className="text-muted-foreground" />
        {bestStreak(days)}
      </Figure>
    </dl>
  );
}

const WEEKDAYS = ["", "Mon", "", "Wed", "", "Fri", ""];

/** One cell for each day; columns are weeks from Sunday to Saturday. */
function DayGrid({ weeks }: { weeks: HeatmapCell[][] }) {
  const past = weeks.flat().filter(({ future }) => !future);
  const studied = past.filter(({ active }) => active).length;
  return (
    <>
      <div
        role="img"
        aria-label={`Studied on ${studied} of the last ${past.length} days`}
        className="mt-3.5 grid grid-flow-col grid-cols-[max-content] auto-cols-[minmax(18px,1fr)] grid-rows-[repeat(7,14px)] gap-1 overflow-x-auto p-0.75"
      >
        {WEEKDAYS.map((weekday, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the seven rows never move
          <span key={row} className="pr-2 text-sm/3.5 text-muted-foreground">
            {weekday}
          </span>
        ))}
        {weeks.flat().map((cell) => (
          <Day key={cell.day} {...cell} />
        ))}
      </div>
      <p className="note mt-2.5 flex items-center gap-1.5">
        Less <i className={clsx(LOZENGE, "bg-track")} /> <i className={clsx(LOZENGE, "bg-primary")} /> More
      </p>
    </>
  );
}

const LOZENGE = "h-3.5 min-w-4.5 rounded-full";

const Day = ({ day, active, today, future }: HeatmapCell) => (
  <i
    title={future ? undefined : `${active ? "Studied" : "No activity"} · ${dateOf(day)}`}
    className={clsx(
      LOZENGE,
      future ? "invisible" : active ? "bg-primary" : "bg-track",
      today && "outline-2 outline-offset-1 outline-primary",
    )}
  />
);

const dateOf = (day: string) => dayMonthYear(parseDay(day));
