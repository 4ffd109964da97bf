import type { Pace } from "./beat-run.ts";
import { wordsOf } from "./beats.ts";

/** When the tutor teaches, there is time to think: nothing goes on that has not been said. */
export const TEACHING_PACE: Pace = {
  silentMs: ({ say }) => Math.min(9000, 1800 + 330 * Math.max(1, wordsOf(say).length)),
};

/** An explainer is watched like a film. */
export const EXPLAINER_PACE: Pace = {
  silentMs: ({ say, ms = 1700 }) => (say.trim() ? 300 * wordsOf(say).length + 700 : ms),
  afterFailureMs: 600,
  longestMs: ({ say }) => 95 * say.length + 6000,
  followsWords: true,
};
