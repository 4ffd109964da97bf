const BOARDS = [
  { key: "jamb", label: "JAMB", names: ["jamb", "utme"] },
  { key: "waec", label: "WAEC", names: ["waec", "wassce"] },
  { key: "neco", label: "NECO", names: ["neco"] },
];

/** Returns the exam body whose syllabus applies to an exam; all of them for unknown exams. */
export function examBoardOf(exam = "") {
  const name = exam.toLowerCase();
  return (
    BOARDS.find(({ names }) => names.some((known) => name.includes(known))) ?? {
      key: "all",
      label: "All exam boards",
    }
  );
}
