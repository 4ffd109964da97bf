import { expect, test } from "vitest";
import { fmtDuration, fmtRelativeDate } from "./result-labels.ts";

test.each([
  [23, "Today"],
  [30, "Yesterday"],
  [80, "3d ago"],
  [24 * 7, "5 Mar"],
  [24 * 100, "2 Dec 2025"],
  [-5, "Today"],
])("a test taken %i hours ago reads %s", (hours, label) => {
  const now = Date.parse("2026-03-12T10:00");
  expect(fmtRelativeDate(new Date(now - hours * 3_600_000).toISOString(), now)).toBe(label);
});

test.each([
  [125, "2m 5s"],
  [59, "0m 59s"],
  [0, "—"],
])("%i seconds read %s", (seconds, label) => {
  expect(fmtDuration(seconds)).toBe(label);
});
