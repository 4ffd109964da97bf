import { Timer } from "lucide-react";
import { useEffect, useState } from "react";
import { Dialog } from "~/components/dialog.tsx";
import { Row } from "~/components/page-kit.tsx";
import { usePomodoroStore } from "~/lib/home/use-focus-timer.ts";
import { DailyGoalCard } from "./daily-goal-card.tsx";
import { PomodoroCard } from "./pomodoro-card.tsx";

export function FocusTimerEntry() {
  const { running, todayMinutes, hydrate } = usePomodoroStore();
  const [isOpen, setIsOpen] = useState(false);
  useEffect(hydrate, [hydrate]);
  return (
    <>
      <Row
        icon={Timer}
        title={running ? "Focus timer running" : "Focus timer"}
        subtitle={todayMinutes > 0 ? `${todayMinutes} min studied today` : "Study in focused blocks"}
        onClick={() => setIsOpen(true)}
      />
      <Dialog
        wide
        open={isOpen}
        onOpenChange={setIsOpen}
        title="Focus timer"
        description="Keeps running if you close this."
      >
        <div className="grid gap-8 sm:grid-cols-2 sm:gap-0 sm:divide-x sm:*:odd:pr-7 sm:*:even:pl-7">
          <PomodoroCard />
          <DailyGoalCard />
        </div>
      </Dialog>
    </>
  );
}
