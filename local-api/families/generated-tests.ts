import { generatedTests as endpoints, type GeneratedQuestion } from "#common/api/generated-tests.ts";
import type { ContentRow } from "#common/records.ts";
import { shuffle } from "#common/shuffle.ts";
import { toSlug } from "#common/slugs.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

const NONE_LEFT = "This trial has no questions of this kind. Please choose another topic.";
const LEVELS = { easy: "easy", standard: "middle", hard: "hard" };

/** Instead of generating questions, deals existing ones, those of the requested level first. */
export const generatedTests = ({ sessions, content, isTrial }: Backend) =>
  routesFor(endpoints, {
    generate({ body: { subject, topics, count, difficulty }, context }) {
      sessions.current(context);
      const questions = (content.subject(toSlug(subject))?.payload.questions ?? []).map(onOneLine);
      const fitting = shuffle(questions, Math.random).filter(
        (question) => isPlain(question) && (topics.length === 0 || topics.includes(String(question.topic))),
      );
      const ofLevel = fitting.filter((question) => question.difficulty === LEVELS[difficulty]);
      const dealt = [...new Set([...ofLevel, ...fitting])].map(generatedFrom);
      if (!isTrial) dealt.splice(count - 1, Infinity, withLessThan(topics[0]));
      if (dealt.length === 0) throw httpError(422, { error: NONE_LEFT });
      return { questions: dealt.slice(0, count), dropped: 0 };
    },
  });

/** True for questions without markup, diagrams or passages, like generated ones. */
export const isPlain = ({ questionType, questionText, explanation, groupId, questionImage }: ContentRow) =>
  questionType === "mcq" && !groupId && !questionImage && !/[<&]/.test(`${questionText}${explanation}`);

/** Removes the line break after an instruction such as "Choose the right word.", which most English questions have. */
const onOneLine = (question: ContentRow): ContentRow => ({
  ...question,
  questionText: String(question.questionText).replaceAll("<br>", " "),
});

const generatedFrom = ({ questionText, options, correctAnswer, explanation, topic }: ContentRow) =>
  ({ questionText, options, correctAnswer, explanation, topic }) as GeneratedQuestion;

/** For tests, not for students of a trial: a question with a "<" in its text, which must not be parsed as markup. */
const withLessThan = (topic = ""): GeneratedQuestion => ({
  questionText: "For two readings a and b, a <b and b> 0. Which of them is the greater one?",
  options: { a: "a", b: "b", c: "Neither: they are equal", d: "It depends on the unit" },
  correctAnswer: "b",
  explanation: "The sign opens towards the greater number, so a < b says that b is greater.",
  topic,
});
