/** Colour of a percentage: green, blue or amber. Always show the number as well. */
export type ScoreTone = "right" | "blue" | "warm";

/** Pass mark on practice pages. */
export const PASS = 50;

export const scoreTone = (pct: number): ScoreTone => (pct >= PASS ? "right" : "warm");

/** For bars, whose length already shows the score. */
export const barTone = (pct: number): ScoreTone => (pct >= PASS ? "blue" : "warm");

/** For readiness and averages, which also have a middle level. */
export const readinessTone = (pct: number): ScoreTone => (pct >= 70 ? "right" : pct >= 40 ? "blue" : "warm");

export const TONE_TEXT: Record<ScoreTone, string> = {
  right: "text-success",
  blue: "text-primary",
  warm: "text-warning",
};

/** For icons and shapes, whose colours differ from those of texts. */
export const TONE_MARK: Record<ScoreTone, string> = {
  right: "text-success-fill",
  blue: "text-primary",
  warm: "text-lamp",
};
