import { QUESTION_COUNT_OPTIONS } from "~/lib/practice/setup/builder-options.ts";
import { officialLength, type TestDraft, withChoice } from "~/lib/practice/setup/test-draft.ts";
import type { SubjectChoice } from "~/lib/practice/test-session.ts";
import type { BundleFacts } from "./bundle-facts.ts";

/* How a test draft goes by what ships with the application. Every change answers a new draft. */

/** By subject, for those that have been read. */
export type Offer = Record<string, BundleFacts>;

/** A choice is never more than there is: what the lists show is what the test asks for. */
export function fitted(draft: TestDraft, offer: Offer): TestDraft {
  const subjects = Object.entries(draft.subjects).map(([name, choice]) => [
    name,
    asOffered(choice, offer[name]),
  ]);
  return { ...draft, subjects: Object.fromEntries(subjects) };
}

function asOffered(choice: SubjectChoice, facts?: BundleFacts): SubjectChoice {
  if (!facts) return choice;
  const isOffered = choice.year === "Random" || facts.years.includes(choice.year);
  const year = isOffered ? choice.year : (facts.years[0] ?? choice.year);
  const most = mostQuestions(year, facts);
  return {
    ...choice,
    year,
    qs: most > 0 && Number(choice.qs) > most ? String(Math.min(40, most)) : choice.qs,
  };
}

const mostQuestions = (year: string, { yearCounts, total }: BundleFacts) => yearCounts[year] ?? total;

export const withNewestYear = (draft: TestDraft, name: string, offer: Offer) =>
  withChoice(draft, name, { year: offer[name]?.years[0] ?? "Random" });

/** The years of which some chosen subject has a paper, newest first. */
export function paperYearsOf({ subjects }: TestDraft, offer: Offer) {
  const years = Object.keys(subjects).flatMap((name) => offer[name]?.years ?? []);
  return [...new Set(years)]
    .filter((year) => !/mock/i.test(year))
    .sort((one, other) => Number(other) - Number(one));
}

/** The whole paper of one year in every chosen subject. */
export function withWholePaper(draft: TestDraft, year: string, offer: Offer): TestDraft {
  const papers = Object.keys(draft.subjects).map((name) => {
    const questions = (offer[name] && mostQuestions(year, offer[name])) || 40;
    return [name, { year, qs: String(questions), time: officialLength(name).time }];
  });
  return { ...draft, paperYear: year, ...(year && { subjects: Object.fromEntries(papers) }) };
}

/** The question counts to choose from, all there are among them. */
export function countsToChoose({ year }: SubjectChoice, facts?: BundleFacts) {
  const most = facts ? mostQuestions(year, facts) : 0;
  const counts = QUESTION_COUNT_OPTIONS.filter((count) => most === 0 || count <= most);
  const all = most > 0 ? [[String(most), `All (${most})`] as const] : [];
  return [
    ...counts.filter((count) => count !== most).map((count) => [String(count), `${count} Qs`] as const),
    ...all,
  ];
}

const ROMAN = ["", "I", "II", "III", "IV", "V"];

export function yearLabel(year: string) {
  if (year === "Random") return "Random (Mixed)";
  const [, mock] = /Ruvad\s*Mock\s*(\d+)/i.exec(year) ?? [];
  return mock ? `Revoz Arid ${ROMAN[Number(mock)] || mock}` : year;
}
