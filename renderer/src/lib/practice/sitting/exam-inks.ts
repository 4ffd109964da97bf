import type { TestSession } from "../test-session.ts";

/** The colours that students know from each examination, the same in both themes. */
const EXAM_BODY_INKS: Record<string, ExamInks> = {
  jamb: { bar: "#002B5B", accent: "#B84A07" },
  waec: { bar: "#065F46", accent: "#047857" },
  neco: { bar: "#7C1C1C", accent: "#B91C1C" },
};

interface ExamInks {
  /** Behind the header. */
  bar: string;
  /** Of the chosen option. */
  accent: string;
}

/** Nothing for a test that imitates no paper of an examination; the theme's colours then serve. */
export const inksOf = ({ source, examBody = "" }: TestSession): ExamInks | undefined =>
  EXAM_BODY_INKS[(source?.examBody ?? examBody).toLowerCase()];
