import { groupBy } from "#common/group-by.ts";
import type { PackagePayload } from "#common/records.ts";
import { isValidSlug, toSlug } from "#common/slugs.ts";
import { inBundles } from "../../../../shared/questions/pictures.ts";

/** What the questions that ship with the application offer in one subject. */
export interface BundleFacts {
  /** Newest first, then those of mock examinations. */
  years: string[];
  total: number;
  yearCounts: Record<string, number>;
  /** Of the syllabus; without one, what the questions themselves say they are about. */
  topics: string[];
  /** By topic of the syllabus: the words that find its questions. */
  topicKeywords: Record<string, string[]>;
}

const loading = new Map<string, Promise<BundleFacts>>();

/** Each subject's file is read once a visit. One that can't be read has nothing to offer. */
export function loadBundleFacts(subject: string) {
  const facts = loading.get(subject) ?? readBundle(toSlug(subject)).then(factsOf, () => factsOf({}));
  loading.set(subject, facts);
  return facts;
}

async function readBundle(slug: string): Promise<PackagePayload> {
  if (!isValidSlug(slug)) return {};
  const response = await fetch(inBundles(`${slug}.json`));
  return response.ok ? response.json() : {};
}

export function factsOf({ questions = [], syllabus = [] }: PackagePayload): BundleFacts {
  // A test asks no written questions, so they are no offer.
  const asked = questions.filter(({ questionType }) => questionType !== "theory");
  const years = groupBy(asked.map(({ year }) => String(year ?? "")).filter(Boolean), (year) => year);
  const listed = syllabus.filter(({ topic }) => topic);
  const tagged = [...groupBy(asked, ({ topic }) => topic).keys()].filter(Boolean);
  return {
    years: sorted([...years.keys()]),
    total: asked.length,
    yearCounts: Object.fromEntries([...years].map(([year, { length }]) => [year, length])),
    topics: (listed.length > 0 ? listed.map(({ topic }) => topic) : tagged).map(String),
    topicKeywords: Object.fromEntries(
      listed.map(({ topic, keywords }) => [topic, wordsFor(String(topic), keywords)]),
    ),
  };
}

const wordsFor = (topic: string, keywords: unknown) => [
  ...(Array.isArray(keywords) ? keywords.map(String) : []),
  ...topic.split(/\s+/).filter(({ length }) => length > 3),
];

function sorted(years: string[]) {
  const mocks = years.filter((year) => /mock/i.test(year));
  const numbers = years.filter((year) => !mocks.includes(year) && Number.isFinite(Number(year)));
  return [
    ...numbers.sort((one, other) => Number(other) - Number(one)),
    ...mocks.sort((one, other) => numberIn(one) - numberIn(other)),
  ];
}

const numberIn = (text: string) => Number(/\d+/.exec(text)?.[0] ?? 0);
