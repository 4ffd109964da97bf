import { type MasteryState, predictedRecall, projectMastery, subjectReadiness } from "#common/mastery.ts";
import type { SkillUniverseEntry } from "#common/records.ts";
import { requireBridge } from "../bridge.ts";

/** How ready the student is for their exams. */
export interface PrepScore {
  overall: number;
  /** The share of the syllabus ever touched; null when no subject has a syllabus. */
  coverage: number | null;
  /** Some subject had no syllabus, so its figures rest on what was answered only. */
  provisional: boolean;
  /** Least ready first. */
  bySubject: SubjectPrep[];
  weakest: WeakestSkill | null;
  /** Nothing was ever answered. */
  empty: boolean;
}

export interface SubjectPrep {
  subject: string;
  pct: number;
  coverage: number | null;
  provisional: boolean;
  /** Some question on the subject's skills was answered. */
  isStarted: boolean;
  universeSize: number;
}

export interface WeakestSkill {
  skillId: string;
  topic: string;
  part: string;
  subject: string;
  recall: number;
}

export interface SubjectSyllabus {
  subject: string;
  universe: SkillUniverseEntry[];
  /** Of its questions; for a subject without a syllabus. */
  questionSkills?: string[];
}

export const EMPTY_PREP: PrepScore = {
  overall: 0,
  coverage: null,
  provisional: true,
  bySubject: [],
  weakest: null,
  empty: true,
};

/** By skill id. */
export type Mastery = Map<string, MasteryState>;

/** The log is answered oldest first, so a lower limit would cut off the newest answers. */
const WHOLE_LOG = 100_000;

let mastery: Promise<Mastery> | undefined;
let lastScore = EMPTY_PREP;

/** What the student knows, replayed from all their answers once for as long as there are no new ones. */
export function readMastery() {
  mastery ??= replayAnswers().catch((failure) => {
    mastery = undefined;
    throw failure;
  });
  return mastery;
}

/** For whoever adds to the log. */
export function invalidatePrepScore() {
  mastery = undefined;
  lastScore = EMPTY_PREP;
}

/** Never fails: the last score, or the empty one, stands in. */
export async function getPrepScore(subjects: string[]): Promise<PrepScore> {
  if (subjects.length === 0) return EMPTY_PREP;
  try {
    const [known, ...syllabuses] = await Promise.all([readMastery(), ...subjects.map(readSyllabus)]);
    lastScore = prepScoreOf(syllabuses, known, Date.now());
  } catch {}
  return lastScore;
}

const replayAnswers = async () => projectMastery(await requireBridge().query.getLearningEvents(WHOLE_LOG));

async function readSyllabus(subject: string): Promise<SubjectSyllabus> {
  const { query } = requireBridge();
  const universe = await query.getSkillUniverse(subject);
  if (universe.length > 0) return { subject, universe };
  return { subject, universe, questionSkills: await query.getQuestionSkills(subject) };
}

export function prepScoreOf(syllabuses: SubjectSyllabus[], mastery: Mastery, now: number): PrepScore {
  const rows = syllabuses.map((syllabus) => subjectPrep(syllabus, mastery, now));
  const skillIds = syllabuses.flatMap(idsOf);
  const weighed = skillIds.length > 0 ? rows.filter(({ universeSize }) => universeSize > 0) : rows;
  return {
    overall: weightedMean(weighed),
    coverage: shareSeen(skillIds, mastery),
    provisional: rows.some(({ provisional }) => provisional),
    bySubject: rows.toSorted((one, other) => one.pct - other.pct),
    weakest: weakestSkill(syllabuses, mastery, now),
    empty: mastery.size === 0,
  };
}

function subjectPrep(syllabus: SubjectSyllabus, mastery: Mastery, now: number): SubjectPrep {
  const { subject, questionSkills = [] } = syllabus;
  const skillIds = idsOf(syllabus);
  const isProvisional = skillIds.length === 0;
  const counted = isProvisional ? questionSkills.filter((skill) => mastery.has(skill)) : skillIds;
  return {
    subject,
    pct: percent(subjectReadiness(counted, mastery, now)),
    coverage: shareSeen(skillIds, mastery),
    provisional: isProvisional,
    isStarted: counted.some((skill) => mastery.has(skill)),
    universeSize: skillIds.length,
  };
}

/** The skill most at risk, of those answered often enough to tell. */
function weakestSkill(syllabuses: SubjectSyllabus[], mastery: Mastery, now: number): WeakestSkill | null {
  const places = new Map(
    syllabuses.flatMap(({ subject, universe }) =>
      universe.map(({ skillId, topic, part }) => [
        skillId,
        { skillId, topic: topic || skillId, part: part || "", subject },
      ]),
    ),
  );
  let weakest: WeakestSkill | null = null;
  for (const [skill, state] of mastery) {
    const place = places.get(skill);
    if (!place || state.attempts < 2) continue;
    const recall = predictedRecall(state, now);
    if (!weakest || recall < weakest.recall) weakest = { ...place, recall };
  }
  return weakest;
}

/** Subjects weigh as much as they have skills, or all alike when none has a syllabus. */
function weightedMean(rows: SubjectPrep[]) {
  const weightOf = ({ universeSize }: SubjectPrep) => universeSize || 1;
  const weights = rows.reduce((sum, row) => sum + weightOf(row), 0);
  return Math.round(rows.reduce((sum, row) => sum + row.pct * weightOf(row), 0) / weights);
}

const shareSeen = (skillIds: string[], mastery: Mastery) =>
  skillIds.length === 0
    ? null
    : percent(skillIds.filter((skill) => mastery.has(skill)).length / skillIds.length);

const idsOf = ({ universe }: SubjectSyllabus) => universe.map(({ skillId }) => skillId);
const percent = (share: number) => Math.round(100 * share);
