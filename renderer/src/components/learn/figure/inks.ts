import type { FigureInk } from "#common/learn/figures.ts";

const SOFT = "color-mix(in srgb, var(--muted-foreground) 20%, transparent)";

/** Colours of lines and text. */
const LINES = new Map<FigureInk, string>([
  ["ink", "var(--foreground)"],
  ["muted", "var(--muted-foreground)"],
  ["primary", "var(--primary)"],
  ["accent", "var(--warning)"],
  ["good", "var(--success)"],
  ["bad", "var(--destructive)"],
  ["soft", SOFT],
  ["surface", "var(--card)"],
]);

/** Colours of surfaces, some of which are stronger than for lines. */
const FILLS = new Map([...LINES, ["accent", "var(--lamp)"], ["good", "var(--success-fill)"]] as const);

export const lineInk = (ink: FigureInk = "ink") => LINES.get(ink);
export const fillInk = (ink?: FigureInk) => (ink && FILLS.get(ink)) ?? "none";
