/** Required in every exam: it is preselected and can't be removed. */
export const COMPULSORY_SUBJECT = "English Language";

export type Department = "science" | "art" | "commercial";

/** The core subjects and electives of each department. */
export const SUBJECTS_DB: Record<Department, { core: string[]; electives: string[] }> = {
  science: {
    core: [
      "Mathematics",
      "Physics",
      "Chemistry",
      "Biology",
      "Agricultural Science",
      "Geography",
      "Computer Studies",
      "PHE",
    ],
    electives: [
      "Economics",
      "Civic Education",
      "Further Mathematics",
      "Technical Drawing",
      "Commerce",
      "Accounting",
    ],
  },
  art: {
    core: [
      "Literature",
      "Government",
      "CRS",
      "IRS",
      "History",
      "Art",
      "French",
      "Hausa",
      "Home Economics",
      "Igbo",
      "Music",
      "Yoruba",
    ],
    electives: ["Economics", "Mathematics", "Biology", "Geography"],
  },
  commercial: {
    core: ["Mathematics", "Economics", "Commerce", "Accounting"],
    electives: ["Government", "Geography", "Marketing", "Insurance", "Computer Studies"],
  },
};

/** The maximum number of subjects for an exam, including the compulsory one. */
const SUBJECT_CAPS: Record<string, number> = { JAMB: 4, WAEC: 9, NECO: 9, "Post UTME": 4 };
const SMALLEST_CAP = 4;

export function getSubjectCap(isOnExamTrack: boolean, department: Department | null, exams: string[] = []) {
  if (isOnExamTrack)
    return Math.max(SMALLEST_CAP, ...exams.map((exam) => SUBJECT_CAPS[exam] ?? SMALLEST_CAP));
  return department ? SUBJECTS_DB[department].core.length + 1 : SMALLEST_CAP;
}

export const canProceedFromSubjects = (count: number, cap: number) => count > 0 && count <= cap;

/** Removes a subject from the list, or adds it if there is room. */
export function toggleSubject(subject: string, chosen: string[], cap: number) {
  if (subject === COMPULSORY_SUBJECT) return chosen;
  if (chosen.includes(subject)) return chosen.filter((name) => name !== subject);
  return chosen.length < cap ? [...chosen, subject] : chosen;
}
