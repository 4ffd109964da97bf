/** How a percentage is coloured: green, blue or amber. The number always stands beside the colour. */
export type ScoreTone = "right" | "blue" | "warm";

/** What practice pages call a pass. */
export const PASS = 50;

export const scoreTone = (pct: number): ScoreTone => (pct >= PASS ? "right" : "warm");

/** For bars, which are long or short whatever their colour. */
export const barTone = (pct: number): ScoreTone => (pct >= PASS ? "blue" : "warm");

/** For what builds up over weeks, readiness and history, which has a middle too. */
export const readinessTone = (pct: number): ScoreTone => (pct >= 70 ? "right" : pct >= 40 ? "blue" : "warm");

export const TONE_TEXT: Record<ScoreTone, string> = {
  right: "text-success",
  blue: "text-primary",
  warm: "text-warning",
};

/** For what is drawn rather than read. */
export const TONE_MARK: Record<ScoreTone, string> = {
  right: "text-success-fill",
  blue: "text-primary",
  warm: "text-lamp",
};
