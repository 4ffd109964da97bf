import type { GeneratedQuestion } from "#common/api/generated-tests.ts";
import { subKey } from "#common/slugs.ts";
import { escapeAroundMath } from "~/lib/rich-text/math.ts";
import type { AskedRow } from "../stored-question.ts";
import type { TestSession } from "../test-session.ts";

export const DIFFICULTY_CHOICES = [
  { id: "easy", label: "Build confidence", note: "Straightforward recall and one-step questions." },
  { id: "standard", label: "Exam standard", note: "The difficulty you'll actually meet." },
  { id: "hard", label: "Stretch me", note: "Multi-step and the trickier phrasings." },
] as const;

export const SET_SIZES = [5, 10, 15, 20] as const;

export const MAX_TOPICS = 8;

/** The student's request, apart from the subject. */
export interface SetRequest {
  topics: string[];
  difficulty: (typeof DIFFICULTY_CHOICES)[number]["id"];
  count: (typeof SET_SIZES)[number];
}

/** Creates a test from AI questions, which exist only in this test and not in the question bank. */
export function buildGeneratedSession(
  subject: string,
  questions: GeneratedQuestion[],
  now: Date,
): TestSession {
  const count = questions.length;
  return {
    mode: "practice",
    instantCorrections: true,
    subjects: { [subject]: { year: "AI", qs: String(count), time: String(Math.max(5, count)) } },
    startedAt: now.toISOString(),
    preloadedQuestions: {
      [subKey(subject)]: questions.map((question, place) => ({
        ...rowOf(question, subject),
        id: `ai-${now.getTime()}-${place}`,
      })),
    },
  };
}

/** Escapes the texts, which the player renders as HTML. It shows options as plain text. */
const rowOf = (question: GeneratedQuestion, subject: string): Omit<AskedRow, "id"> => ({
  subject: subKey(subject),
  year: "AI",
  examType: "Generated",
  questionText: escapeAroundMath(question.questionText),
  options: JSON.stringify(Object.values(question.options)),
  correctAnswer: question.correctAnswer.toUpperCase(),
  explanation: escapeAroundMath(question.explanation),
  imageUrl: null,
  skillId: null,
  topic: question.topic,
  groupId: null,
});
