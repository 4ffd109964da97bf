/** The choices in the test builder. */

export const QUESTION_COUNT_OPTIONS = [10, 20, 40, 60, 80];

/** Minutes for each subject. */
export const TIME_OPTIONS = [20, 40, 60, 90];

export const EXAM_BODIES = [
  { id: "UTME", label: "UTME (JAMB)" },
  { id: "WAEC", label: "WASSCE (WAEC)" },
  { id: "NECO", label: "NECO" },
];

export const MODE_COPY = {
  practice: "Instant corrections after each question — best for learning.",
  exam: "No corrections until you submit, and one clock — mirrors the real exam.",
  paper: "Sit one past paper end-to-end: same year across every subject, full length, timed.",
};
