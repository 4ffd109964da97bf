import type { Player } from "./player.ts";
import { isSitting, secondsUntil } from "./sitting.ts";

const TICK_MS = 500;
const SAVE_EVERY_MS = 5000;
const SAVE_DELAY_MS = 300;

/** Runs the clock until it reaches zero or the answered function is called. */
export function runClock(player: Player) {
  const { endsAt, remainingSeconds } = player.getState().sitting;
  // Only a deadline that outlives the page goes by the calendar's clock. Old computers put that one right
  // as soon as they are online, and no test may end by it.
  const now = endsAt === null ? () => performance.now() : Date.now;
  const deadline = endsAt ?? now() + remainingSeconds * 1000;
  let savedAt = performance.now();
  const timer = setInterval(() => {
    const secondsLeft = secondsUntil(deadline, now());
    if (secondsLeft === 0) clearInterval(timer);
    player.showTimeLeft(secondsLeft);
    if (secondsLeft === 0 || performance.now() - savedAt < SAVE_EVERY_MS) return;
    savedAt = performance.now();
    player.autosaveRun();
  }, TICK_MS);
  return () => clearInterval(timer);
}

/** Saves in the pauses of the student's work, and before the page goes. */
export function saveChanges(player: Player) {
  let timer = setTimeout(player.autosaveRun, SAVE_DELAY_MS);
  const stopListening = player.subscribe(({ sitting, phase }, before) => {
    const { questions, position } = before.sitting;
    if (!isSitting(phase) || (sitting.questions === questions && sitting.position === position)) return;
    clearTimeout(timer);
    timer = setTimeout(player.autosaveRun, SAVE_DELAY_MS);
  });
  const onVisibility = () => document.hidden && player.autosaveRun();
  document.addEventListener("visibilitychange", onVisibility);
  window.addEventListener("beforeunload", player.autosaveRun);
  return () => {
    clearTimeout(timer);
    stopListening();
    document.removeEventListener("visibilitychange", onVisibility);
    window.removeEventListener("beforeunload", player.autosaveRun);
    player.autosaveRun();
  };
}
