import { type FormEvent, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Chips } from "~/components/choices.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { Field, Input } from "~/components/field.tsx";
import { Ring } from "~/components/ring.tsx";
import { getStudyGoalHours, saveStudyGoalHours } from "~/lib/home/dashboard-stats.ts";
import { dailyGoal } from "~/lib/home/focus-timer.ts";
import { usePomodoroStore } from "~/lib/home/use-focus-timer.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { counted } from "~/lib/words/counted.ts";

export function DailyGoalCard() {
  const todayMinutes = usePomodoroStore((timer) => timer.todayMinutes);
  const goalHours = getStudyGoalHours(useStored(stored.userStats));
  const [isEditing, setIsEditing] = useState(false);
  const { minutes, pct } = dailyGoal(todayMinutes, goalHours);

  function save(hours: number) {
    saveStudyGoalHours(hours);
    setIsEditing(false);
  }
  return (
    <section>
      <button
        type="button"
        className="grid w-full justify-items-center gap-4 rounded-control"
        onClick={() => setIsEditing(true)}
      >
        <span className="strong w-full text-left">Today's Goal</span>
        <Ring part={pct / 100}>
          <span className="figure block text-4xl">{pct}%</span>
          <span className="note tabular-nums">
            {todayMinutes}/{Math.round(minutes)} min
          </span>
        </Ring>
      </button>
      <Dialog
        open={isEditing}
        onOpenChange={setIsEditing}
        title="Daily Study Goal"
        description="Set how many hours you want to study per day. Progress is tracked via your Pomodoro sessions."
      >
        <GoalForm goalHours={goalHours} onSave={save} />
      </Dialog>
    </section>
  );
}

const CHOICES = [1, 2, 3, 4].map((hours) => ({
  id: String(hours),
  label: counted(hours, "hour"),
}));

interface GoalFormProps {
  goalHours: number;
  onSave: (hours: number) => void;
}

function GoalForm({ goalHours, onSave }: GoalFormProps) {
  const [typed, setTyped] = useState(String(goalHours));

  function submit(event: FormEvent) {
    event.preventDefault();
    onSave(Number.parseFloat(typed) || 2);
  }
  return (
    <form noValidate className="grid gap-4" onSubmit={submit}>
      <Chips label="Hours a day" items={CHOICES} value={typed} onChange={setTyped} />
      <Field label="Or your own number of hours">
        <Input
          type="number"
          min={0.5}
          max={12}
          step={0.5}
          value={typed}
          onChange={(event) => setTyped(event.target.value)}
        />
      </Field>
      <Action type="submit">Save Goal</Action>
    </form>
  );
}
