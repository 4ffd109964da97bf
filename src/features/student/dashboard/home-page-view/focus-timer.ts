import { focusTimer, POMODORO_PRESETS, USUAL_SESSION } from "~/lib/home/focus-timer.ts";
import { clockFace } from "~/lib/words/clock-text.ts";
import { counted } from "~/lib/words/counted.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { dialog } from "../../../../shared/components/ui/dialog.ts";
import { pills } from "../../../../shared/components/ui/pills.ts";
import { ring } from "../../../../shared/components/ui/ring.ts";

const describe = (length: string) =>
  `${Number.parseInt(length, 10)} minutes of distraction-free study using the Pomodoro technique.`;

const inMinutes = (length: number) => `${length} min`;
const description = el("span", {}, describe(inMinutes(USUAL_SESSION)));
const duration = pills(
  "Session Duration",
  POMODORO_PRESETS.map(inMinutes),
  inMinutes(USUAL_SESSION),
  (length) => fill(description, describe(length)),
);
const pomoModal = dialog(
  "Ready to Focus?",
  description,
  el(
    "div",
    { className: "fields" },
    duration.element,
    el(
      "div",
      { className: "line answers" },
      el("button", { className: "action", onclick: () => pomoModal.close() }, "Cancel"),
      el("button", { className: "action primary", onclick: startPomodoro }, "Start Timer"),
    ),
  ),
);

function startPomodoro() {
  pomoModal.close();
  focusTimer.getState().start(Number.parseInt(duration.chosen(), 10));
}

const dial = el("div");
const badge = el("span", { className: "pill" });
const button = el("button", { className: "action compact" });
const today = el("p", { className: "note" });

/** Today's study time for the dashboard, such as "25m". */
export const studyTime = el("span");

export const timerCard = el(
  "section",
  {},
  dial,
  el(
    "div",
    {},
    el("p", { className: "line" }, el("b", { className: "strong" }, "Pomodoro Timer"), badge),
    button,
    today,
  ),
);

const openPomoModal = () => pomoModal.showModal();
const BUTTONS = {
  READY: { label: "Start Session", icon: "play", press: openPomoModal },
  FOCUS: { label: "Pause", icon: "pause", press: () => focusTimer.getState().pause() },
  PAUSED: { label: "Resume", icon: "play", press: () => focusTimer.getState().resume() },
  BREAK: { label: "Start Session", icon: "play", press: openPomoModal },
} as const;

focusTimer.getState().hydrate();
focusTimer.subscribe(refreshPomoDisplay);
refreshPomoDisplay();

function refreshPomoDisplay() {
  const { state, secondsLeft, totalSeconds, todayMinutes, todaySessions } = focusTimer.getState();
  const elapsed = 1 - secondsLeft / totalSeconds;
  fill(
    dial,
    ring(140, elapsed, el("b", { className: "figure clock", role: "timer" }, clockFace(secondsLeft))),
  );
  const lines = [
    todayMinutes > 0 && `${todayMinutes}m today`,
    todaySessions > 0 && counted(todaySessions, "session"),
  ];
  fill(today, lines.filter(Boolean).join(" · "));
  fill(studyTime, hoursAndMinutes(todayMinutes));
  if (badge.textContent === state) return;
  // Replaced only if the state has changed: the student may be pressing the button while the timer ticks.
  const { label, icon: drawing, press } = BUTTONS[state];
  fill(badge, state);
  fill(button, icon(drawing), label);
  button.onclick = press;
}

function hoursAndMinutes(minutes: number) {
  return minutes >= 60 ? `${Math.floor(minutes / 60)}h ${minutes % 60}m` : `${minutes}m`;
}
