import { toBundleSlug } from "#common/slugs.ts";
import { stored } from "~/lib/storage/stored.ts";
import written from "../../../../content/legacy/modules.json";
import { publish } from "../../publish.ts";

export type Level = "SS1" | "SS2" | "SS3";

/** A group of lessons on a subject's map. The group of new lessons from the server has no id and no icon. */
export interface SubjectModule {
  id?: string;
  title: string;
  description?: string;
  icon?: string;
  color: string;
  bg: string;
  /** The recommended class. Students of other classes can open the module too. */
  level?: Level | null;
  lessons: ModuleLesson[];
}

export interface ModuleLesson {
  id: string;
  title: string;
  minutes: number;
  skillIds: string[];
}

const { Biology, Chemistry, "English Language": english, ...others } = written as Written;

/** Modules by the subject's display name. */
const SUBJECT_MODULES: Record<string, SubjectModule[]> = {
  Biology,
  Chemistry,
  "English Language": english,
  English: english,
  ...others,
};
type Written = Record<
  "Biology" | "Chemistry" | "English Language" | "Mathematics" | "Physics",
  SubjectModule[]
>;

const sequenceOf = (modules: SubjectModule[]) =>
  modules.flatMap(({ lessons }) => lessons.map(({ id }) => id));

/** The built-in lessons. The functions also return those that the server has sent. */
export const LearnModules = {
  SUBJECT_MODULES,
  SUBJECT_LESSON_SEQUENCES: Object.fromEntries(
    Object.entries(SUBJECT_MODULES).map(([name, modules]) => [name, sequenceOf(modules)]),
  ),
  getModules,
  getLessonSequence: (name?: string, level?: Level) => sequenceOf(getModules(name, level)),
  getLevelsForSubject: (name?: string) => [
    ...new Set(getModules(name).flatMap(({ level }) => (level ? [level] : []))),
  ],
};
publish({ LearnModules });

/** Returns a subject's modules by its display name, ignoring case. `level` leaves out modules of other levels. */
function getModules(given?: string | null, level?: Level) {
  const name = given ?? "";
  const modules = [...(SUBJECT_MODULES[keyFor(name) ?? ""] ?? []), ...newLessons(name)];
  return level ? modules.filter((module) => !module.level || module.level === level) : modules;
}

function keyFor(name: string) {
  if (Object.hasOwn(SUBJECT_MODULES, name)) return name;
  return Object.keys(SUBJECT_MODULES).find((key) => key.toLowerCase() === name.toLowerCase());
}

/** Groups the lessons from the server that no built-in module lists. */
function newLessons(name: string): SubjectModule[] {
  const listed = new Set(sequenceOf(SUBJECT_MODULES[keyFor(name) ?? ""] ?? []));
  const slug = toBundleSlug(name);
  const fresh = stored.syncedLessons
    .read()
    .filter((lesson) => lesson.subject === slug && !listed.has(lesson.id));
  if (fresh.length === 0) return [];
  const lessons = fresh.map(({ id, title }) => ({ id, title, minutes: 10, skillIds: [] }));
  return [{ title: "New Lessons", level: null, color: "#7C3AED", bg: "#EDE9FE", lessons }];
}
