import type { Pace } from "./beat-run.ts";
import { wordsOf } from "./beats.ts";

/** For the tutor's lessons, which leave time to think. */
export const TEACHING_PACE: Pace = {
  silentMs: ({ say }) => Math.min(9000, 1800 + 330 * Math.max(1, wordsOf(say).length)),
};

/** For explainers, which play like a film. */
export const EXPLAINER_PACE: Pace = {
  silentMs: ({ say, ms = 1700 }) => (say.trim() ? 300 * wordsOf(say).length + 700 : ms),
  afterFailureMs: 600,
  longestMs: ({ say }) => 95 * say.length + 6000,
  followsWords: true,
};
