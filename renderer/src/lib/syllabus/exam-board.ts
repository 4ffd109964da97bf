const BOARDS = [
  { key: "jamb", label: "JAMB", names: ["jamb", "utme"] },
  { key: "waec", label: "WAEC", names: ["waec", "wassce"] },
  { key: "neco", label: "NECO", names: ["neco"] },
];

/** Whose syllabus counts for a student who writes this exam; everybody's when it is none that we know. */
export function examBoardOf(exam = "") {
  const name = exam.toLowerCase();
  return (
    BOARDS.find(({ names }) => names.some((known) => name.includes(known))) ?? {
      key: "all",
      label: "All exam boards",
    }
  );
}
