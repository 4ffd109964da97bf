import { expect, test } from "vitest";
import { dayLabel, formatMinutes, mistakeIn } from "./plan-view.ts";

test.each([
  [0, "0 min"],
  [45, "45 min"],
  [120, "2 h"],
  [90, "1 h 30 min"],
])("%i minutes read “%s”", (minutes, text) => {
  expect(formatMinutes(minutes)).toBe(text);
});

test.each([
  ["2026-12-31", "Today"],
  ["2027-01-01", "Tomorrow"],
  ["2027-01-06", "Wednesday 6 Jan"],
])("on New Year's Eve %s is “%s”", (day, label) => {
  expect(dayLabel(day, "2026-12-31")).toBe(label);
});

test.each([
  [{ title: "  " }, { title: "A task needs a title." }],
  [{ day: "" }, { day: "Pick a date." }],
  [{ day: "2026-12-30" }, { day: "Pick today or a later day." }],
  [{ minutes: "4" }, { minutes: "Time should be between 5 and 480 minutes." }],
  [{ minutes: "" }, { minutes: "Time should be between 5 and 480 minutes." }],
  [{ minutes: "480" }, null],
])("the mistake in an edited task with %o is %o", (change, mistake) => {
  const task = { title: "Read", day: "2026-12-31", minutes: "20" };
  expect(mistakeIn({ ...task, ...change }, "2026-12-31")).toEqual(mistake);
});
