import { afterEach, expect, test } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import { ICON_NAMES } from "../../icon-names.ts";
import { LearnModules } from "./biology.ts";

const { getModules, getLessonSequence, getLevelsForSubject, SUBJECT_MODULES } = LearnModules;

afterEach(() => localStorage.clear());

const synced = (subject: string, id: string) => ({
  id,
  subject,
  level: "SS2",
  title: `About ${id}`,
  items: [],
  sortOrder: 0,
});

const titlesOf = (name: string, level?: "SS1" | "SS2") => getModules(name, level).map(({ title }) => title);

test("a lesson from the server has a place on the map until a module lists it", () => {
  stored.syncedLessons.write([
    synced("economics", "demand"),
    synced("biology", "biology-photosynthesis"),
    synced("biology", "enzymes"),
    null as never,
  ]);
  expect(getModules("Economics")).toMatchObject([
    { title: "New Lessons", lessons: [{ id: "demand", title: "About demand", minutes: 10 }] },
  ]);
  expect(getLessonSequence("Biology").filter((id) => id === "biology-photosynthesis")).toHaveLength(1);
  expect(getLessonSequence("Biology").at(-1)).toBe("enzymes");
  expect(getModules("Chemistry")).toHaveLength(1);
});

test("lessons of English Language are not shown twice under the older name English", () => {
  stored.syncedLessons.write([synced("english-language", "vowels")]);
  expect(titlesOf("English Language")).toEqual(["Comprehension", "New Lessons"]);
  expect(titlesOf("English")).toEqual(["Comprehension"]);
});

test("a level keeps modules without a level, and a subject's name may be in any case", () => {
  stored.syncedLessons.write([synced("biology", "enzymes")]);
  expect(titlesOf("Biology", "SS2")).toEqual(["Genetics & Heredity", "Ecology & Environment", "New Lessons"]);
  expect(titlesOf("chemistry", "SS1")).toEqual(["Periodicity"]);
  expect(titlesOf("Mathematics", "SS1")).toEqual([]);
  expect(getLevelsForSubject("biology")).toEqual(["SS1", "SS2", "SS3"]);
  expect(titlesOf("toString")).toEqual([]);
  expect([getModules(), getModules(null)]).toEqual([[], []]);
});

test("every module's icon has a drawing", () => {
  const icons = Object.values(SUBJECT_MODULES).flatMap((modules) => modules.map(({ icon }) => icon));
  expect(ICON_NAMES).toEqual(expect.arrayContaining(icons));
});
