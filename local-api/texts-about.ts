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
    sections: ranked(
      notesOf(library).flatMap(sectionsOf),
      wanted,
      ({ title, text }) => `${title} ${title} ${text}`,
    ),
    cards: ranked(flashcards, wanted, ({ front, back, tags }) => `${front} ${back} ${tags}`),
    questions: ranked(questions, wanted, ({ questionText, topic }) => `${questionText} ${topic}`),
  };
}

/** Videos are in the library, too, but their texts only describe them. */
export const notesOf = (library: ContentRow[]) => library.filter(({ type }) => type !== "video");

/** Splits a note into its headings with their text. */
export const sectionsOf = ({ title, content }: ContentRow): Section[] =>
  String(content ?? "")
    .split(/^## /m)
    .map((part, place) => {
      if (place === 0) return { title: String(title), text: part.replace(/^# .*/, "").trim() };
      const [heading = "", ...lines] = part.split("\n");
      return { title: heading, text: lines.join("\n").trim() };
    })
    // Tables are HTML, which replies would show as code.
    .filter(({ text }) => text !== "" && !text.includes("<"));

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

const withoutS = (word: string) => word.replace(/s$/, "");

/** Words that are common in all questions and are ignored, also in Pidgin. */
const SAYS_NOTHING = new Set(
  `abeg about advantage afternoon and answer any are between brief briefly can cause could define definition
  describe detail dey did difference discuss does doing don dont evening example explain explanation far find for
  four from function get give good guide happen happened has have hello help hey how importance into jamb just
  kindly know learn lesson like list made make mean meaning more morning much name neco note off okay one outline
  please pls question revise role say should show sir solve some ss1 ss2 ss3 stage state step study summarise
  summary teach tell than thank that the them then there these they this three topic tutor two type understand
  use utme waec wan want was way were wetin what when where which while who whose why will with work would yes
  you your`
    .split(/\s+/)
    .map(withoutS),
);

/** The stems of all words and formulas: "stiff" and "stiffens" have the same one, "electrolysis" and "electrical" don't. */
export const stemsOf = (text: string) =>
  new Set(
    (
      text
        .toLowerCase()
        .replaceAll("_", "")
        .match(/\p{L}+\d[\p{L}\d]*|\p{L}{3,}|\d{4}/gu) ?? []
    )
      .map(withoutS)
      .filter((word) => !SAYS_NOTHING.has(word))
      .map((word) => word.replace(/(?<=\p{L}{4})(ing|ed|en|e|y|ie)$/u, "").slice(0, 9)),
  );
