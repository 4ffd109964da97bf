import { ChevronRight, Timer } from "lucide-react";
import { useEffect, useState } from "react";
import { usePomodoroStore } from "~/lib/home/focus-timer.ts";
import { Dialog } from "../dialog.tsx";
import { DailyGoalCard } from "./daily-goal-card.tsx";
import { PomodoroCard } from "./pomodoro-card.tsx";

export function FocusTimerEntry() {
  const { running, todayMinutes, hydrate } = usePomodoroStore();
  const [isOpen, setIsOpen] = useState(false);
  useEffect(hydrate, [hydrate]);
  return (
    <>
      <button type="button" className="row py-2 pr-4" onClick={() => setIsOpen(true)}>
        <Timer size={20} />
        <span className="min-w-0 flex-1">
          <span className="strong block">{running ? "Focus timer running" : "Focus timer"}</span>
          <span className="note block tabular-nums">
            {todayMinutes > 0 ? `${todayMinutes} min studied today` : "Study in focused blocks"}
          </span>
        </span>
        <ChevronRight size={18} />
      </button>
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
