const withoutS = (word: string) => word.replace(/s$/, "");

/** Words that are common in all questions and are ignored, also in Pidgin. */
const SAYS_NOTHING = new Set(
  `abeg about advantage afternoon again all and answer any are between brief briefly can cause could define
  definition describe detail dey did die difference discuss does doing don dont evening example explain
  explanation far find for four from function get give good guide happen happened has have hello help her hey him
  his how importance into jamb just kindly know learn lesson like list live made make mean meaning more morning
  much name neco next not note off okay one outline please pls question revise role say she should show sir solve
  some ss1 ss2 ss3 stage state step study summarise summary teach tell than thank that the them then there these
  they this three topic tutor two type understand use utme waec wan want was way were wetin what when where which
  while who whose why will with work would yes you your`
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
