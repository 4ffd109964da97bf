import { expect, test } from "vitest";
import { addDays, dayKeyOf, daysUntil, localDayIso } from "./calendar-days.ts";

test.each([
  ["2026-12-31", 1, "2027-01-01"],
  ["2026-03-01", -1, "2026-02-28"],
  ["2026-03-28", 2, "2026-03-30"], // the clocks change in between in much of the world
])("%s and %i days is %s", (day, days, expected) => {
  expect(addDays(day, days)).toBe(expected);
});

test("a moment just before midnight belongs to its own local day", () => {
  expect(localDayIso(new Date(2026, 0, 5, 23, 59))).toBe("2026-01-05");
  expect(dayKeyOf("2026-01-05")).toBe("mon");
});

test.each([
  ["2026-05-14T23:59", 1],
  // In Lagos, it is still the day before in UTC.
  ["2026-05-15T00:30", 0],
  ["2026-05-15T23:59", 0],
  ["2026-05-16T00:30", -1],
])("at %s 15 May is %i days away", (now, days) => {
  expect(daysUntil("2026-05-15", new Date(now))).toBe(days);
});
