import { QUESTION_COUNT_OPTIONS } from "~/lib/practice/setup/builder-options.ts";
import { officialLength, type TestDraft, withChoice } from "~/lib/practice/setup/test-draft.ts";
import type { SubjectChoice } from "~/lib/practice/test-session.ts";
import type { BundleFacts } from "./bundle-facts.ts";

/** What the shipped bundles contain, by subject. Subjects whose bundle is still loading are missing. */
export type AvailableQuestions = Record<string, BundleFacts>;

/** Reduces years and question counts to what is available, so that the test matches the lists on the page. */
export function limitToAvailable(draft: TestDraft, available: AvailableQuestions): TestDraft {
  const subjects = Object.entries(draft.subjects).map(([name, choice]) => [
    name,
    limitChoice(choice, available[name]),
  ]);
  return { ...draft, subjects: Object.fromEntries(subjects) };
}

function limitChoice(choice: SubjectChoice, facts?: BundleFacts): SubjectChoice {
  if (!facts) return choice;
  const isAvailable = choice.year === "Random" || facts.years.includes(choice.year);
  const year = isAvailable ? choice.year : (facts.years[0] ?? choice.year);
  const most = mostQuestions(year, facts);
  return {
    ...choice,
    year,
    qs: most > 0 && Number(choice.qs) > most ? String(Math.min(40, most)) : choice.qs,
  };
}

const mostQuestions = (year: string, { yearCounts, total }: BundleFacts) => yearCounts[year] ?? total;

export const withNewestYear = (draft: TestDraft, name: string, available: AvailableQuestions) =>
  withChoice(draft, name, { year: available[name]?.years[0] ?? "Random" });

/** Returns the years in which at least one chosen subject has a paper, newest first. */
export function paperYearsOf({ subjects }: TestDraft, available: AvailableQuestions) {
  const years = Object.keys(subjects).flatMap((name) => available[name]?.years ?? []);
  return [...new Set(years)]
    .filter((year) => !/mock/i.test(year))
    .sort((one, other) => Number(other) - Number(one));
}

/** Sets every chosen subject to the whole paper of one year. */
export function withWholePaper(draft: TestDraft, year: string, available: AvailableQuestions): TestDraft {
  const papers = Object.keys(draft.subjects).map((name) => {
    const questions = (available[name] && mostQuestions(year, available[name])) || 40;
    return [name, { year, qs: String(questions), time: officialLength(name).time }];
  });
  return { ...draft, paperYear: year, ...(year && { subjects: Object.fromEntries(papers) }) };
}

/** Returns the options for the number of questions, including all available ones. */
export function countsToChoose({ year }: SubjectChoice, facts?: BundleFacts) {
  const most = facts ? mostQuestions(year, facts) : 0;
  const counts = QUESTION_COUNT_OPTIONS.filter((count) => most === 0 || count <= most);
  const all = most > 0 ? [[String(most), `All (${most})`] as const] : [];
  return [...counts.map((count) => [String(count), `${count} Qs`] as const), ...all];
}

const ROMAN = ["", "I", "II", "III", "IV", "V"];

export function yearLabel(year: string) {
  if (year === "Random") return "Random (Mixed)";
  const [, mock] = /Ruvad\s*Mock\s*(\d+)/i.exec(year) ?? [];
  return mock ? `Revoz Arid ${ROMAN[Number(mock)] || mock}` : year;
}
