import { expect, test } from "vitest";
import { assignmentState, formatDue } from "./assignments.ts";

const now = Date.parse("2026-12-01T12:00:00.000Z");
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString();

test.each([
  [-49, "overdue", "2 days overdue"],
  [-25, "overdue", "1 day overdue"],
  [-1, "overdue", "Due today"],
  [1, "due-soon", "Due tomorrow"],
  [30, "due-soon", "Due in 2 days"],
  [49, "upcoming", "Due in 3 days"],
  [24 * 7, "upcoming", "Due in 7 days"],
  [24 * 8, "upcoming", expect.stringMatching(/^Due .*9.*Dec|^Due .*Dec.*9/)],
])("work that is due in %i hours", (hours, state, words) => {
  const due_at = inHours(hours);
  expect([assignmentState({ due_at }, now), formatDue(due_at, now)]).toEqual([state, words]);
});

test("work without a date that can be read is never late, and work that was handed in is done", () => {
  for (const due_at of [undefined, "", "soon"])
    expect([assignmentState({ due_at }, now), formatDue(due_at, now)]).toEqual(["upcoming", "No due date"]);
  const due_at = inHours(-50);
  expect(assignmentState({ due_at, submission: { submitted_at: inHours(-60) } }, now)).toBe("done");
  expect(assignmentState({ due_at, submission: { feedback: "Once more, please." } }, now)).toBe("overdue");
});
