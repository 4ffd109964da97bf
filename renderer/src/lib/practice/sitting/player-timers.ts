import { examTime } from "../exam-time.ts";
import type { Player } from "./player.ts";
import { isSitting, secondsUntil } from "./sitting.ts";

const TICK_MS = 500;
const NOTE_EVERY_MS = 5000;
const SAVE_DELAY_MS = 300;
/** A hidden page still ticks once a minute, so a longer gap means that the computer slept. */
const LONGEST_GAP_MS = 90_000;

/** Runs the clock until it reaches zero. Returns a function that stops it. */
export function runClock(player: Player) {
  const timeLeft = player.getState().sitting.endsAt === null ? timeAwake(player) : timeToDeadline(player);
  let notedAt = performance.now();
  const timer = setInterval(() => {
    const secondsLeft = timeLeft();
    if (secondsLeft === 0) clearInterval(timer);
    player.showTimeLeft(secondsLeft);
    if (secondsLeft === 0 || performance.now() - notedAt < NOTE_EVERY_MS) return;
    notedAt = performance.now();
    player.noteTime();
  }, TICK_MS);
  return () => clearInterval(timer);
}

/** Counts only time while the computer is awake, so that a closed lid doesn't submit the test. */
function timeAwake(player: Player) {
  let leftMs = 1000 * player.getState().sitting.remainingSeconds;
  let before = performance.now();
  return () => {
    const now = performance.now();
    if (now - before < LONGEST_GAP_MS) leftMs -= now - before;
    before = now;
    return secondsUntil(leftMs, 0);
  };
}

/** Counts down to a fixed deadline, also while the computer sleeps. */
const timeToDeadline = (player: Player) => () =>
  secondsUntil(player.getState().sitting.endsAt ?? 0, examTime().getTime());

/** Saves shortly after each change, and before the page closes. Returns a function that stops this. */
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
