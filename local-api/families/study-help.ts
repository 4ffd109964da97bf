import { studyHelp as rows } from "#common/api/study-help.ts";
import { toSlug } from "#common/slugs.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import { textsAbout } from "../texts-about.ts";

const MOST_TEXTS = 3;

/** Nobody thinks here: a question is explained by what its subject's own notes and cards say on it. */
export function studyHelp({ content }: Backend) {
  const textsOn = (question: string, subject: string) =>
    textsAbout(question, [content.subject(toSlug(subject))?.payload ?? {}]);

  return answering(rows, {
    explain({ body: { questionText, options, correctAnswer, userAnswer, subject } }) {
      const { sections, cards, questions } = textsOn(questionText, subject);
      const known = questions.find((question) => question.questionText === questionText);
      const [section] = sections;
      const [card] = cards;
      const parts = [
        `The answer is **${correctAnswer.toUpperCase()}**: ${options[correctAnswer] ?? ""}`,
        known?.explanation,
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
        if (sections.size + cards.size === 0) return [];
        return [
          `## ${subject}`,
          ...[...sections].slice(0, MOST_TEXTS).map(([title, text]) => `### ${title}\n\n${text}`),
          [...cards]
            .slice(0, MOST_TEXTS)
            .map(([front, back]) => `- **${front}** ${back}`)
            .join("\n"),
        ];
      });
      return { success: true, notes: notes.filter(Boolean).join("\n\n") };
    },
  });
}
