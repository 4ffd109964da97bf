import clsx from "clsx";
import type { StudyDay } from "~/lib/home/study-week.ts";

/** A week of days; those with a test are filled. */
export const StudyWeek = ({ days }: { days: StudyDay[] }) => (
  <span className="flex justify-between">
    {days.map(({ day, letter, isStudied, isToday }) => (
      <span key={day} className="grid justify-items-center gap-1.5 text-sm/none text-muted-foreground">
        <i
          className={clsx(
            "h-5.5 w-9 rounded-full border-[1.5px]",
            isStudied ? "border-primary bg-primary" : "border-input",
          )}
        />
        <span className={clsx(isToday && "font-bold text-foreground")}>{letter}</span>
      </span>
    ))}
  </span>
);
