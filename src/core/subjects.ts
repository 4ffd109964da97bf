import { toSlug } from "#common/slugs.ts";
import { SUBJECTS } from "#common/subjects.ts";
import { ICON_NAMES, type IconName } from "./icon-names.ts";

/** The subjects that these pages offer, in display order. */
export const ALL_SUBJECTS = [
  "English Language",
  "Mathematics",
  "Biology",
  "Physics",
  "Chemistry",
  "Economics",
  "Government",
  "Literature",
  "Commerce",
  "CRS",
  "IRS",
  "Geography",
  "Agricultural Science",
  "Further Mathematics",
  "Civic Education",
  "Accounting",
  "Computer Studies",
  "French",
  "Arabic",
  "Art",
  "Hausa",
  "History",
  "Home Economics",
  "Igbo",
  "Music",
  "PHE",
  "Yoruba",
  "Islamic Studies",
  "Ridev Irizidizuv",
].map((name) => ({ name, slug: toSlug(name) }));

export function subjectIcon(name: string): IconName {
  if (name === "English Language") return "book-open";
  const icon = SUBJECTS.find((subject) => subject.name === name)?.look.icon;
  return ICON_NAMES.find((known) => known === icon) ?? "book";
}
