import { expect, test } from "vitest";
import { assignmentState, formatDue } from "./assignments.ts";

const now = new Date(2026, 11, 1, 18).getTime();
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString();

test.each([
  [-43, "overdue", "2 days overdue"],
  [-19, "overdue", "1 day overdue"],
  [-1, "overdue", /^Due today at (5:00|17:00)/],
  [5, "due-soon", /^Due today at (11:00|23:00)/],
  [6, "due-soon", /^Due tomorrow at (12:00|0?0:00)/],
  [29, "due-soon", "Due tomorrow"],
  [30, "due-soon", "Due in 2 days"],
  [49, "upcoming", "Due in 2 days"],
  [24 * 7, "upcoming", "Due in 7 days"],
  [24 * 8, "upcoming", /^Due (9 Dec|Dec 9)$/],
])("work that is due in %i hours, at six in the evening", (hours, state, words) => {
  const due_at = inHours(hours);
  expect(assignmentState({ due_at }, now)).toBe(state);
  expect(formatDue(due_at, now)).toEqual(typeof words === "string" ? words : expect.stringMatching(words));
});

test("work without a date that can be read is never late, and work that was handed in is done", () => {
  for (const due_at of [undefined, "", "soon"])
    expect([assignmentState({ due_at }, now), formatDue(due_at, now)]).toEqual(["upcoming", "No due date"]);
  const due_at = inHours(-50);
  expect(assignmentState({ due_at, submission: { submitted_at: inHours(-60) } }, now)).toBe("done");
  expect(assignmentState({ due_at, submission: { feedback: "Once more, please." } }, now)).toBe("overdue");
});
