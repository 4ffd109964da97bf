import type { TestSession } from "../test-session.ts";

/** Colours that students know from each exam, the same in light and dark mode. */
const EXAM_COLOURS: Record<string, ExamColours> = {
  jamb: { bar: "#002B5B", accent: "#B84A07" },
  waec: { bar: "#065F46", accent: "#047857" },
  neco: { bar: "#7C1C1C", accent: "#B91C1C" },
};

interface ExamColours {
  /** Background of the header. */
  bar: string;
  /** Colour of the chosen option. */
  accent: string;
}

/** Returns the colours of the test's exam, or undefined if the theme's colours apply. */
export const examColoursOf = ({ source, examBody = "" }: TestSession): ExamColours | undefined =>
  EXAM_COLOURS[(source?.examBody ?? examBody).toLowerCase()];
