import { el } from "../../../core/element.ts";

const DAYS_AHEAD = 14;
const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const UNITS = ["Days", "Hours", "Mins", "Secs"] as const;

/**
 * Counts down to the same time of day in two weeks. Shows whole days until `tick` is called or a second has passed.
 */
export function countdown(units: readonly (typeof UNITS)[number][] = UNITS) {
  const target = twoWeeksFrom(new Date());
  const figures = units.map((unit) => el("b", { className: "figure" }, unit === "Days" ? DAYS_AHEAD : "00"));
  const timer = setInterval(tick, SECOND);

  function tick() {
    const left = target - Date.now();
    if (left < 0) return stop();
    for (const [place, text] of timeLeft(left).slice(0, units.length).entries()) {
      figures[place]?.replaceChildren(text);
    }
  }
  const stop = () => clearInterval(timer);
  return {
    element: el(
      "div",
      { className: "countdown", role: "timer" },
      figures.map((figure, place) => el("span", {}, figure, el("span", { className: "note" }, units[place]))),
    ),
    tick,
    stop,
  };
}

/** Returns days, hours, minutes and seconds with at least two digits. */
const timeLeft = (ms: number) =>
  [ms / DAY, (ms % DAY) / HOUR, (ms % HOUR) / MINUTE, (ms % MINUTE) / SECOND].map((count) =>
    String(Math.floor(count)).padStart(2, "0"),
  );

/** Adds calendar days instead of hours, so that daylight saving time doesn't shift the hour. */
function twoWeeksFrom(now: Date) {
  const target = new Date(now);
  return target.setDate(now.getDate() + DAYS_AHEAD);
}
