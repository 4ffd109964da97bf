import type { ContentRow, PackagePayload } from "#common/records.ts";
import { isPlain } from "./families/generated-tests.ts";

interface Section {
  title: string;
  text: string;
}

/** Finds texts on a topic in the subjects' notes, cards and questions, best match first. */
export function textsAbout(something: string, subjects: PackagePayload[]) {
  const wanted = stemsOf(something);
  const all = <Name extends keyof PackagePayload>(name: Name) =>
    subjects.flatMap((subject) => subject[name] ?? []);
  const { questions, flashcards, library } = {
    questions: all("questions").filter(isPlain),
    flashcards: all("flashcards"),
    library: all("library"),
  };
  return {
    sections: ranked(library.flatMap(sectionsOf), wanted, ({ title, text }) => `${title} ${title} ${text}`),
    cards: ranked(flashcards, wanted, ({ front, back, tags }) => `${front} ${back} ${tags}`),
    questions: ranked(questions, wanted, ({ questionText, topic }) => `${questionText} ${topic}`),
  };
}

/** Splits a note into its headings with their text. */
const sectionsOf = ({ title, content }: ContentRow): Section[] =>
  String(content ?? "")
    .split(/^## /m)
    // Tables are HTML, which replies would show as code.
    .filter((part) => part.trim() !== "" && !part.includes("<"))
    .map((part, place) => {
      if (place === 0) return { title: String(title), text: part.replace(/^# .*/, "").trim() };
      const [heading = "", ...lines] = part.split("\n");
      return { title: heading, text: lines.join("\n").trim() };
    });

/** Ranks texts by shared words. Rare words count more; texts with only one shared word are left out. */
function ranked<Text>(texts: Text[], wanted: Set<string>, wordsOf: (text: Text) => string) {
  const read = texts.map((text) => ({ text, stems: stemsOf(wordsOf(text)) }));
  const weights = new Map(
    [...wanted].map((stem) => [stem, 1 / (1 + read.filter(({ stems }) => stems.has(stem)).length)]),
  );
  return read
    .map(({ text, stems }) => ({ text, shared: [...wanted].filter((stem) => stems.has(stem)) }))
    .filter(({ shared }) => shared.length > 0 && shared.length >= Math.min(2, wanted.size / 2))
    .map(({ text, shared }) => ({
      text,
      weight: shared.reduce((sum, stem) => sum + (weights.get(stem) ?? 0), 0),
    }))
    .sort((one, other) => other.weight - one.weight)
    .map(({ text }) => text);
}

/** Words that are common in all questions and are ignored. */
const SAYS_NOTHING = new Set(
  `about and are between can difference does explain find for from give has have help how mean one question show
  tell than that the them then there these they this two use what when where which while who whose why with
  work would you your`.split(/\s+/),
);

/** The stems of all words: "mirrors" and "mirror" have the same one, "electrolysis" and "electrical" don't. */
const stemsOf = (text: string) =>
  new Set(
    (text.toLowerCase().match(/\p{L}{3,}/gu) ?? [])
      .filter((word) => !SAYS_NOTHING.has(word))
      .map((word) => word.replace(/s$/, "").slice(0, 7)),
  );
