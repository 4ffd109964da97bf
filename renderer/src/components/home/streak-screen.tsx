import { Flame, Share } from "lucide-react";
import { WEBSITE } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { Screen } from "~/components/page-kit.tsx";
import { StudyWeek } from "~/components/study-week.tsx";
import { computeStreak } from "~/lib/home/dashboard-stats.ts";
import { studyWeek } from "~/lib/home/study-week.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useStudyHistory } from "~/lib/practice/history/use-study-history.ts";
import { tell } from "~/lib/tell.ts";
import { useToday } from "~/lib/use-clock.ts";
import { shareText } from "~/lib/words/share-text.ts";

export function StreakScreen() {
  const history = useStudyHistory();
  const today = useToday();
  const streak = computeStreak(history, today);
  const days = studyWeek(history, today);
  const isDoneToday = days.some(({ isToday, isStudied }) => isToday && isStudied);

  async function share() {
    const text = `I have a ${streak}-day study streak on Vazuzevu.\n${WEBSITE}`;
    if ((await shareText(text)) === "copied") tell.plain("Copied to the clipboard");
  }
  return (
    <Screen width="reading" back={pathTo("home")}>
      <div className="surface mx-auto grid max-w-md justify-items-center px-8 py-9 text-center">
        <Flame size={56} className="fill-lamp text-warning-border" />
        <h1 className="title mt-3">{streak > 0 ? `${streak}-day streak` : "No streak here yet"}</h1>
        <p className="mt-1 text-muted-foreground">{whatNext(streak, isDoneToday)}</p>
        <div className="my-7 w-full">
          <StudyWeek days={days} />
        </div>
        <div className="grid w-full gap-2.5">
          <Action href={pathTo("home")}>Continue learning</Action>
          {streak > 1 && (
            <Action kind="secondary" onClick={share}>
              <Share size={20} /> Share
            </Action>
          )}
        </div>
      </div>
    </Screen>
  );
}

function whatNext(streak: number, isDoneToday: boolean) {
  if (isDoneToday) return "Today is done. See you tomorrow.";
  return streak > 0 ? "Study today to keep it going." : "Study today, and the first day is shaded.";
}
