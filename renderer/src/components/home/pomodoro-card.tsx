import clsx from "clsx";
import { useEffect, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Chips } from "~/components/choices.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { FieldGroup, Input } from "~/components/field.tsx";
import { Ring } from "~/components/ring.tsx";
import { type FocusTimer, POMODORO_PRESETS, sessionLength, USUAL_SESSION } from "~/lib/home/focus-timer.ts";
import { usePomodoroStore } from "~/lib/home/use-focus-timer.ts";
import { clockFace } from "~/lib/words/clock-text.ts";
import { counted } from "~/lib/words/counted.ts";

export function PomodoroCard() {
  const timer = usePomodoroStore();
  const { state, running, secondsLeft, totalSeconds, todayMinutes, todaySessions, hydrate } = timer;
  const [isStarting, setIsStarting] = useState(false);
  useEffect(hydrate, [hydrate]);

  const part = totalSeconds === 0 ? 0 : 1 - secondsLeft / totalSeconds;
  return (
    <section className="grid justify-items-center gap-4" aria-label="Pomodoro Timer">
      <header className="flex w-full items-center justify-between">
        <h3 className="strong">Pomodoro Timer</h3>
        <span className={clsx("pill", BADGES[state])}>{state}</span>
      </header>
      <Ring part={part}>
        <p className="figure text-4xl">{clockFace(secondsLeft)}</p>
      </Ring>
      <div className="grid w-full gap-1.5">
        {state === "PAUSED" ? (
          <Action onClick={timer.resume}>Resume</Action>
        ) : running ? (
          <>
            <Action onClick={timer.pause}>Pause</Action>
            <Action kind="quiet" compact onClick={timer.pause}>
              Pause
            </Action>
          </>
        ) : (
          <Action onClick={() => setIsStarting(true)}>Start Session</Action>
        )}
      </div>
      <p className="note flex gap-4 tabular-nums">
        {todayMinutes > 0 && <span>{todayMinutes}m today</span>}
        {todaySessions > 0 && <span>{counted(todaySessions, "session")}</span>}
      </p>
      <StartDialog open={isStarting} onOpenChange={setIsStarting} onStart={timer.start} />
    </section>
  );
}

const BADGES: Record<FocusTimer["state"], string> = {
  READY: "blue",
  FOCUS: "right",
  PAUSED: "warm",
  BREAK: "bg-[#fce7f3] text-[#9d174d] dark:bg-[#45203a] dark:text-[#f9a8d4]",
};

interface StartDialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onStart: (minutes: number) => void;
}

function StartDialog({ open, onOpenChange, onStart }: StartDialogProps) {
  const [preset, setPreset] = useState(USUAL_SESSION);
  const [typed, setTyped] = useState("");
  const minutes = sessionLength(typed, preset);

  function start() {
    if (minutes === 0) return;
    onStart(minutes);
    onOpenChange(false);
  }
  return (
    <Dialog
      open={open}
      onOpenChange={onOpenChange}
      title="Ready to Focus?"
      description={`${minutes || preset} minutes of distraction-free study using the Pomodoro technique.`}
      footer={
        <>
          <Action kind="secondary" onClick={() => onOpenChange(false)}>
            Cancel
          </Action>
          <Action disabled={minutes === 0} onClick={start}>
            {minutes === 0 ? "Start Timer" : `Start ${minutes} min`}
          </Action>
        </>
      }
    >
      <FieldGroup label="Session Duration">
        <Chips
          items={POMODORO_PRESETS.map((length) => ({ id: String(length), label: `${length} min` }))}
          value={typed === "" ? String(preset) : undefined}
          onChange={(length) => {
            setPreset(Number(length));
            setTyped("");
          }}
        />
        <div className="mt-1 flex items-center gap-2.5">
          <span className="note">or set your own</span>
          <Input
            type="number"
            min={1}
            max={180}
            placeholder="—"
            aria-label="Custom session length in minutes"
            className="w-24"
            value={typed}
            onChange={(event) => setTyped(event.target.value)}
            onKeyDown={(event) => event.key === "Enter" && start()}
          />
          <span className="note">min</span>
        </div>
      </FieldGroup>
      {typed !== "" && minutes === 0 && (
        <p role="alert" className="note mt-2 text-destructive">
          Pick a length between 1 and 180 minutes.
        </p>
      )}
    </Dialog>
  );
}
