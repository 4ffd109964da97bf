import {
  type BoardItem,
  type ExplainerBeat,
  tutor as endpoints,
  type TeachingMode,
} from "#common/api/tutor.ts";
import type { ContentRow } from "#common/records.ts";
import { toSlug } from "#common/slugs.ts";
import type { Backend } from "../backend.ts";
import { distressIn } from "../distress.ts";
import { publishedCourses } from "../published-courses.ts";
import { questionIn } from "../question-in.ts";
import { routesFor } from "../routes.ts";
import { stemsOf, textsAbout } from "../texts-about.ts";
import { type TutorLibrary, tutorLibrary } from "../tutor-library.ts";
import { worldFile } from "../world.ts";

type Beat = Partial<ExplainerBeat>;

interface World {
  danger: string;
  trouble: string;
  fear: string;
  replies: { words: string[]; reply: string }[];
  smallTalk: string;
  otherwise: string;
  aboutYou: string;
  lessons: {
    words: string[];
    subject: string;
    title: string;
    beats: Beat[];
    again: Partial<Record<TeachingMode, Beat[]>>;
  }[];
}

/** Replies with prepared texts or with matching texts of the subject instead of an AI model. */
export const tutor = ({ sessions, content }: Backend) => {
  let read: World | undefined;
  const prepared = () => {
    read ??= worldFile<World>("tutor");
    return read;
  };
  let made: TutorLibrary | undefined;
  const library = () => {
    if (made) return made;
    const courses = publishedCourses();
    const subjects = content.slugs.map((slug) => ({
      slug,
      payload: content.subject(slug)?.payload ?? {},
      course: courses.get(slug),
    }));
    made = tutorLibrary(subjects);
    return made;
  };
  const textsOn = (topic: string, subject: string | null) => {
    const slugs = subject ? [toSlug(subject)] : content.slugs;
    return textsAbout(
      topic,
      slugs.flatMap((slug) => content.subject(slug)?.payload ?? []),
    );
  };

  return routesFor(endpoints, {
    chat({ body: { message, subject }, context }) {
      sessions.current(context);
      const { replies, smallTalk, otherwise, aboutYou, ...comfort } = prepared();
      const shortAnswerTo = (question: string) =>
        replies.find(
          ({ words, reply }) => holdsOneOf(words, question) && isMostlyIn(`${words} ${reply}`, question),
        )?.reply ?? quoteFrom(library(), question, subject);
      const answerTo = (question: string) =>
        shortAnswerTo(question) ?? nearestLessons(library(), question, subject);

      const distress = distressIn(message);
      if (distress === "danger") return { reply: comfort.danger };
      if (distress) {
        // "I am pregnant. What happens now?" isn't about a lesson.
        const answer = (distress === "trouble" ? shortAnswerTo : answerTo)(questionIn(message));
        const [kindWords] = comfort[distress].split("\n\n");
        return { reply: answer ? `${kindWords}\n\n${answer}` : comfort[distress] };
      }
      if (stemsOf(message).size === 0 && !/[\d<]/.test(message)) return { reply: smallTalk };
      return { reply: answerTo(message) ?? answerTo(questionIn(message)) ?? `${otherwise}\n\n${aboutYou}` };
    },
    explainer({ body: { subject, topic, subtopic = "", mode }, context }) {
      sessions.current(context);
      const { lessons, otherwise } = prepared();
      const title = subtopic || topic;
      const known = lessons.find(
        (lesson) =>
          toSlug(lesson.subject) === toSlug(subject) && holdsOneOf(lesson.words, `${topic} ${subtopic}`),
      );
      if (known) return { explainer: { title: known.title, beats: known.again[mode] ?? known.beats } };
      const beats = beatsFrom(textsOn(`${topic} ${subtopic}`, subject), title, mode);
      return { explainer: { title, beats: beats.length > 0 ? beats : [{ say: plainOf(otherwise) }] } };
    },
  });
};

/** False if a message such as "Why do muscles get tired?" only shares a word with the reply. */
function isMostlyIn(reply: string, message: string) {
  const asked = [...stemsOf(message)];
  const said = stemsOf(reply);
  const missing = asked.filter((stem) => !said.has(stem));
  return missing.length === 0 || 2 * missing.length < asked.length;
}

/** True if the message contains a word or its plural, but not as part of another word. */
function holdsOneOf(words: string[], message: string) {
  const said = ` ${message
    .toLowerCase()
    .replace(/['’]/g, "")
    .replaceAll("<", " < ")
    .replace(/[^\p{L}\p{M}\d<]+/gu, " ")} `;
  return words.some((word) => said.includes(` ${word} `) || said.includes(` ${word}s `));
}

/** Quotes a lesson only if it answers the question. */
function quoteFrom(library: TutorLibrary, message: string, subject: string | null) {
  const answer = library.answerTo(message, subject);
  if (!answer) return undefined;
  const { title, text, source } = answer;
  return `### ${title}\n\n${text}\n\n*From “${source.name}” in ${source.subject}.*`;
}

function nearestLessons(library: TutorLibrary, message: string, subject: string | null) {
  const nearest = library.nearestTo(message, subject);
  if (nearest.length === 0) return undefined;
  return [
    "This trial's tutor only quotes the installed lessons, and found no short answer to this. These come nearest:",
    nearest
      .map(({ name, subject, about }) => `- **${name}** (${subject})${about && `: ${about}`}`)
      .join("\n"),
  ].join("\n\n");
}

type Texts = ReturnType<typeof textsAbout>;

/** Index of the first text for each way of teaching, so that another way uses other texts. */
const FIRST_TEXT = { teach: 0, simpler: 1, example: 2, deeper: 3 };

function beatsFrom({ cards, questions }: Texts, title: string, mode: TeachingMode): Beat[] {
  const from = FIRST_TEXT[mode];
  const told = cards.slice(2 * from, 2 * from + 3);
  const asked = questions[from];
  if (told.length === 0 && !asked) return [];
  return [
    { say: `Let us look at ${title}.`, canvas: [shown("text", title, true)] },
    ...told.map(({ front, back }) => ({
      say: plainOf(String(front)),
      canvas: [shown("bullet", String(back))],
    })),
    ...(asked ? [{ say: "Now you.", clearCanvas: true, check: checkOf(asked) }] : []),
  ];
}

const shown = (type: string, value: string, emphasis = false): BoardItem => ({ type, value, emphasis });

const optionsOf = ({ options }: ContentRow) => options as Record<string, string>;

const checkOf = (question: ContentRow) => ({
  question: String(question.questionText),
  options: Object.values(optionsOf(question)),
  answer: Object.keys(optionsOf(question)).indexOf(String(question.correctAnswer)),
  explain: String(question.explanation),
});

/** Removes markup from spoken text. */
const plainOf = (text: string) => text.replace(/[*`]|\\[()]/g, "").replace(/\s+/g, " ");
