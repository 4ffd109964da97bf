import { studyHelp as endpoints } from "#common/api/study-help.ts";
import { isRecord } from "#common/is-record.ts";
import { toSlug } from "#common/slugs.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";
import { textsAbout } from "../texts-about.ts";

const MAX_TEXTS = 3;

/** Explains questions with matching texts from the subject's notes and cards instead of an AI model. */
export function studyHelp({ content }: Backend) {
  const textsOn = (question: string, subject: string) =>
    textsAbout(question, [content.subject(toSlug(subject))?.payload ?? {}]);

  return routesFor(endpoints, {
    explain({ body: { questionText, options, correctAnswer, userAnswer, subject } }) {
      const { sections, cards } = textsOn(questionText, subject);
      // Questions such as "gap 1" exist for several passages, so the options are compared, too.
      const known = content.subject(toSlug(subject))?.payload.questions?.find((question) => {
        const texts = isRecord(question.options) ? question.options : {};
        return (
          isSameText(question.questionText, questionText) &&
          isSameText(texts[correctAnswer], options[correctAnswer])
        );
      });
      const [section] = sections;
      const [card] = cards;
      const parts = [
        `The answer is **${correctAnswer.toUpperCase()}**: ${options[correctAnswer] ?? ""}`,
        known && withoutMarkup(known.explanation),
        userAnswer &&
          userAnswer !== correctAnswer &&
          `You chose **${userAnswer.toUpperCase()}**: ${options[userAnswer] ?? ""}`,
        section ? `### ${section.title}\n\n${section.text}` : card && `**${card.front}**\n\n${card.back}`,
      ];
      return { success: true, explanation: parts.filter(Boolean).join("\n\n") };
    },
    notes({ body: { subjects, wrongItems } }) {
      const notes = subjects.flatMap((subject) => {
        const missed = wrongItems.filter((item) => item.subject === subject);
        const texts = missed.map(({ questionText }) => textsOn(questionText, subject));
        const sections = new Map(
          texts.flatMap(({ sections: [first] }) => (first ? [[first.title, first.text]] : [])),
        );
        const cards = new Map(
          texts.flatMap(({ cards: [first] }) => (first ? [[first.front, first.back]] : [])),
        );
        const own = missed.flatMap(({ explanation }) =>
          explanation ? [`- ${inWholeWords(explanation)}`] : [],
        );
        if (sections.size + cards.size === 0) return own.length > 0 ? [`## ${subject}`, own.join("\n")] : [];
        return [
          `## ${subject}`,
          ...[...sections].slice(0, MAX_TEXTS).map(([title, text]) => `### ${title}\n\n${text}`),
          [...cards]
            .slice(0, MAX_TEXTS)
            .map(([front, back]) => `- **${front}** ${back}`)
            .join("\n"),
        ];
      });
      return { success: true, notes: notes.filter(Boolean).join("\n\n") };
    },
  });
}

/** Removes a cut-off last word: the application sends only the first 160 characters of an explanation. */
const inWholeWords = (text: string) => (text.length < 160 ? text : `${text.replace(/\s+\S*$/, "")} …`);

const withoutMarkup = (html: unknown) => String(html ?? "").replace(/<[^>]+>/g, " ");

/** Compares only words, as the application sends texts without markup. */
const isSameText = (one: unknown, other: unknown) => wordsOf(one) === wordsOf(other);
const wordsOf = (text: unknown) => withoutMarkup(text).replace(/&\w+;|[^\p{L}\d]/gu, "");
