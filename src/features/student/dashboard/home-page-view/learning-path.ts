import { DAY_MS } from "#common/calendar-days.ts";
import { percentOf } from "#common/percent-of.ts";
import { toBundleSlug, toSlug } from "#common/slugs.ts";
import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { getDownloadedSubjectSlugs } from "~/lib/home/downloaded-subjects.ts";
import type { TestResult } from "~/lib/practice/results.ts";
import { stored } from "~/lib/storage/stored.ts";
import { displaySubjectName } from "~/lib/subjects/subject-names.ts";
import { LearnModules, type ModuleLesson } from "../../../../core/data/modules/biology.ts";
import { completedLessonIds } from "../../../../core/data/modules/completed-lessons.ts";
import type { IconName } from "../../../../core/icon-names.ts";

/** Progress in an installed subject that has lessons. */
export interface LearningPathNode {
  subject: string;
  doneCount: number;
  total: number;
  /** Rounded to whole percent. */
  pct: number;
  /** The first lesson that isn't completed; undefined after the last one. */
  current: ModuleLesson | undefined;
  placementDone: boolean;
}

const MINUTES_A_LESSON = 6;

const LP_THEMES: Record<string, { accent: string; icon: IconName }> = {
  Biology: { accent: "#10b981", icon: "activity" },
  Mathematics: { accent: "#3b82f6", icon: "hash" },
  Physics: { accent: "#8b5cf6", icon: "zap" },
  Chemistry: { accent: "#ef4444", icon: "flask-conical" },
  English: { accent: "#0ea5e9", icon: "book-open" },
  "English Language": { accent: "#0ea5e9", icon: "book-open" },
};
const OTHER_THEME = { accent: "#64748b", icon: "book-open" } as const;

export const lpTheme = (subject: string) =>
  (Object.hasOwn(LP_THEMES, subject) && LP_THEMES[subject]) || OTHER_THEME;

/** Returns the installed subjects. The student's own keep the names that the student knows. */
export function lpDownloadedSubjects() {
  const own = getPlanSubjects();
  return getDownloadedSubjectSlugs().map(
    (slug) => own.find((name) => toSlug(name) === slug) ?? displaySubjectName(slug),
  );
}

export function lpBuildNodes(subjects = lpDownloadedSubjects()): LearningPathNode[] {
  const seen = new Set<string>();
  return subjects.flatMap((subject) => {
    const modules = LearnModules.getModules(subject);
    if (modules.length === 0 || seen.has(subject.toLowerCase())) return [];
    seen.add(subject.toLowerCase());
    const lessons = modules.flatMap((module) => module.lessons);
    const done = new Set(completedLessonIds(toBundleSlug(subject)));
    const doneCount = lessons.filter(({ id }) => done.has(id)).length;
    return {
      subject,
      doneCount,
      total: lessons.length,
      pct: percentOf(doneCount, lessons.length),
      current: lessons.find(({ id }) => !done.has(id)),
      placementDone: stored.placementDone(subject).read() === "true",
    };
  });
}

/** Returns the first subject that is started but not completed, or else the first one. */
export const nodeToShow = (nodes: LearningPathNode[]) =>
  nodes.find(({ doneCount, current }) => doneCount > 0 && current) ?? nodes[0];

/** Returns a line such as "3/8 lessons · Last studied yesterday · 30m left". */
export function progressLine(
  { subject, doneCount, total }: LearningPathNode,
  history: TestResult[],
  now: Date,
) {
  const lastStudied = lpLastStudied(subject, history, now);
  return [
    `${doneCount}/${total} lessons`,
    lastStudied && `Last studied ${lastStudied}`,
    timeLeft((total - doneCount) * MINUTES_A_LESSON),
  ]
    .filter(Boolean)
    .join(" · ");
}

function timeLeft(minutes: number) {
  if (minutes === 0) return "";
  return minutes >= 60 ? `${Math.round(minutes / 60)}h left` : `${minutes}m left`;
}

/** Returns how long ago the last test in the subject was, or an empty string if there is none. */
function lpLastStudied(subject: string, history: TestResult[], now: Date) {
  const times = history
    .filter(({ subjects }) => subjects.some(({ name }) => name === subject))
    .map(({ timestamp }) => Date.parse(timestamp))
    .filter((time) => !Number.isNaN(time));
  if (times.length === 0) return "";
  const days = Math.floor((now.getTime() - Math.max(...times)) / DAY_MS);
  if (days <= 0) return "today";
  return days === 1 ? "yesterday" : `${days} days ago`;
}
