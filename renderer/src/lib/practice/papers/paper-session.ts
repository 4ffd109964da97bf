import { passagesOf } from "#common/passages.ts";
import type { QuestionRow } from "#common/records.ts";
import { shuffle } from "#common/shuffle.ts";
import { subKey } from "#common/slugs.ts";
import type { TestSession } from "../test-session.ts";
import { examMinutes, type PaperCatalogEntry } from "./paper-catalog.ts";

/**
 * The test that sits an objective paper: under exam conditions, or as preparation without a clock, each
 * answer explained at once. A seed repeats the order of a preparation.
 */
export function buildCatalogSession(
  subject: string,
  paper: PaperCatalogEntry,
  rows: QuestionRow[],
  mode: "exam" | "prep",
  seed = Date.now() >>> 0,
): TestSession {
  const { examBody, year, title, collectionId, code, revision } = paper;
  const { minutes } = examMinutes({ examBody, count: rows.length });
  const isExam = mode === "exam";
  return {
    mode: isExam ? "paper" : "practice",
    examBody,
    instantCorrections: !isExam,
    untimed: !isExam,
    ...(isExam && { durationMinutes: minutes }),
    subjects: { [subject]: { year, qs: String(rows.length), time: String(minutes) } },
    preloadedQuestions: { [subKey(subject)]: isExam ? rows : shuffleKeepingGroups(rows, seed) },
    startedAt: new Date().toISOString(),
    source: {
      kind: "paper",
      examBody,
      year,
      paper: paper.paper,
      title,
      collectionId,
      code,
      revision,
      mode,
      ...(!isExam && { seed }),
    },
  };
}

/** The questions of one passage stay together, in printed order. */
export const shuffleKeepingGroups = (rows: QuestionRow[], seed: number) =>
  shuffle(passagesOf(rows), xorshift32(seed)).flat();

/** Numbers from 0 up to 1 that look like chance, and are the same for the same seed. */
function xorshift32(seed: number) {
  let state = seed >>> 0 || 1;
  return () => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    return (state >>> 0) / 2 ** 32;
  };
}
