import type { Attempt } from "#common/api/attempts.ts";
import { getSubQuestions, type SubjectScore, type TestResult } from "../results.ts";
import { isAnswered, letterOf, type StoredQuestion } from "../stored-question.ts";

/** One subject of a result, in the server's format. */
export type AttemptPayload = Attempt & { details: { entry?: TestResult } };

const SURFACE = "desktop";

/** Maximum length of `details`, in characters; the server refuses more. */
const MAX_DETAILS = 1_200_000;

/** Returns a payload for each subject of the result. The first one also carries the whole result. */
export const attemptPayloads = (result: TestResult) =>
  result.subjects.map((score, position) => payloadOf(result, score, position));

function payloadOf(result: TestResult, score: SubjectScore, position: number): AttemptPayload {
  const { source } = result;
  const questions = getSubQuestions(result, score.name);
  const dated = questions.find(({ examType, year }) => examType || year);
  const named = questions.filter(({ id }) => id);
  return {
    id: attemptId(result.id, position),
    subject: score.name,
    examType: source?.examBody ?? dated?.examType ?? null,
    year: source?.year ?? dated?.year ?? null,
    mode: serverMode(result),
    paper: typeof source?.paper === "number" ? source.paper : null,
    collectionId: source?.collectionId ?? null,
    total: score.total,
    correct: score.correct,
    wrong: score.wrong,
    timeTakenSeconds: Math.round(result.timeTaken || 0),
    questionIds: named.map(({ id }) => id),
    answers: Object.fromEntries(
      named.filter(isAnswered).map((question) => [question.id, chosenLetter(question)]),
    ),
    submittedAt: result.timestamp,
    platform: SURFACE,
    details: position === 0 ? detailsWithEntry(result) : { resultId: result.id },
  };
}

const attemptId = (resultId: string, position: number) =>
  `${resultId.replace(/[^\w-]/g, "").slice(0, 40)}-${position}`.padStart(8, "0");

const chosenLetter = ({ answer }: StoredQuestion) => letterOf(answer as number).toUpperCase();

/** Leaves out the questions if they are too large, as with inline pictures. The scores are still worth sending. */
function detailsWithEntry(result: TestResult) {
  const details = { resultId: result.id, entry: result };
  if (JSON.stringify(details).length <= MAX_DETAILS) return details;
  const { questions: _, ...entry } = result;
  return { ...details, entry };
}

/** The server's names for kinds of tests. The first text that the session's mode contains decides. */
const MODES = [
  ["mock", "mock"],
  ["cbt", "mock"],
  ["exam", "exam"],
  ["topic", "topic"],
  ["weak", "weak_areas"],
  ["daily", "daily_challenge"],
  ["ai", "ai_generated"],
  ["mistake", "mistakes"],
] as const;

function serverMode({ source, mode }: TestResult) {
  if (source) return "past_paper";
  const lowerCase = (mode ?? "").toLowerCase();
  return MODES.find(([part]) => lowerCase.includes(part))?.[1] ?? "practice";
}
