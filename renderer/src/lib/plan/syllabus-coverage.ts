import { percentOf } from "#common/percent-of.ts";
import { requireBridge } from "../bridge.ts";
import { readMastery } from "../readiness/prep-score.ts";
import { coverageOf, getMarkedTopics, type TopicCoverage } from "./topic-coverage.ts";

export interface CoverageSummary {
  subject: string;
  percent: number;
  covered: number;
  total: number;
}

export interface SubjectCoverage extends CoverageSummary {
  topics: TopicCoverage[];
}

/** Returns the coverage of a subject's syllabus; empty if there is no syllabus or it can't be read. */
export async function getSubjectCoverage(subject: string): Promise<SubjectCoverage> {
  try {
    const [universe, mastery] = await Promise.all([
      requireBridge().query.getSkillUniverse(subject),
      readMastery(),
    ]);
    const marked = getMarkedTopics(subject);
    const now = Date.now();
    return summedUp(
      subject,
      universe.map((skill) => coverageOf(skill, mastery.get(skill.skillId), marked.has(skill.skillId), now)),
    );
  } catch {
    return summedUp(subject, []);
  }
}

/** Returns the subjects that have a syllabus, least covered first. */
export async function getCoverageSummary(subjects: string[]): Promise<CoverageSummary[]> {
  const coverages = await Promise.all(subjects.map(getSubjectCoverage));
  return coverages
    .filter(({ total }) => total > 0)
    .map(({ subject, percent, covered, total }) => ({ subject, percent, covered, total }))
    .sort((one, other) => one.percent - other.percent);
}

function summedUp(subject: string, topics: TopicCoverage[]): SubjectCoverage {
  const covered = topics.filter(({ status }) => status === "covered" || status === "strong").length;
  const percent = percentOf(covered, topics.length);
  return { subject, topics, total: topics.length, covered, percent };
}
