/*
 * Chooses one line of study advice from the student's subjects, the test history and the given
 * time. The history is reduced to the latest test of each subject, the longest wait wins, and its
 * length decides between praise and a reminder. Subjects without a test get their turn only if no
 * listed subject has a past one.
 */
import { DAY_MS } from "#common/calendar-days.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { counted } from "~/lib/words/counted.ts";

interface Suggestion {
  text: string;
  /** The subject to open; undefined if there is none. */
  subject?: string;
}

/** Suggests the tested subject whose last test is longest ago. Before the first test, suggests the first subject. */
export function getDynamicSuggestion(subjects: string[], history: TestResult[], now: Date): Suggestion {
  const [first] = subjects;
  if (!first) return { text: "Add subjects in Subject Manager to get suggestions." };
  const latest = latestTests(history);
  const tested = subjects
    .flatMap((subject) => {
      const test = latest.get(subject);
      return test ? { subject, score: test.score, waited: now.getTime() - Date.parse(test.timestamp) } : [];
    })
    .filter(({ waited }) => waited > 0);
  // Sorting in place is harmless to the caller's list, as `filter` has made a new array.
  const [longest] = tested.sort((one, other) => other.waited - one.waited);
  if (longest) return { subject: longest.subject, text: reviewLine(longest) };

  // A subject whose latest test lies in the future counts as tested here, so it isn't called new.
  const untested = subjects.find((subject) => !latest.has(subject));
  return untested
    ? { subject: untested, text: `You haven't studied ${untested} yet. Start your first session!` }
    : { text: "Great job — all your subjects are up to date!" };
}

function reviewLine({ subject, score, waited }: { subject: string; score: number; waited: number }) {
  // Rounded, so a wait under 12 hours gives 0 and counts as today, while 36 hours give 2.
  const days = Math.round(waited / DAY_MS);
  if (days === 0) return `Nice work studying ${subject} today. Keep it up!`;
  return `You haven't studied ${subject} in ${counted(days, "day")} (last: ${score}%). Review it today.`;
}

/** Returns each subject's latest test. */
function latestTests(history: TestResult[]) {
  const latest = new Map<string, { timestamp: string; score: number }>();
  for (const { timestamp, subjects } of history) {
    for (const { name, score } of subjects) {
      // Comparing strings matches the order in time only while the timestamps share one ISO format
      // and time zone.
      if (timestamp > (latest.get(name)?.timestamp ?? "")) latest.set(name, { timestamp, score });
    }
  }
  return latest;
}
