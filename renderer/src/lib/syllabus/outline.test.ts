import { expect, test } from "vitest";
import { documentLabel, searched, subjectsWithSyllabus, teachingOf } from "./outline.ts";

const line = (id: string, parent?: string, kind = "topic") => ({
  id,
  parent,
  depth: 0,
  kind,
  marker: "",
  title: `${id};`,
});
const outline = [
  line("Heredity", undefined, "section"),
  line("Variation", "Heredity"),
  line("Blood groups", "Variation"),
  line("Mendel", "Heredity"),
];
const at = (place: number) => outline[place] ?? line("");

test("a search keeps the parents of its matches, and nothing else", () => {
  expect(searched(outline, " BLOOD ").map(({ id }) => id)).toEqual(["Heredity", "Variation", "Blood groups"]);
  expect(searched(outline, "  ")).toBe(outline);
  expect(searched(outline, "osmosis")).toEqual([]);
});

test("the tutor teaches a part within its topic, and a topic by itself", () => {
  expect(teachingOf(at(2), outline, "Biology")).toBe(
    "/learn/v2/teach/?subject=Biology&topic=Variation&subtopic=Blood%20groups",
  );
  expect(teachingOf(at(1), outline, "Biology")).toBe("/learn/v2/teach/?subject=Biology&topic=Variation");
});

const entry = (authority: string, subject: string, classLevel?: string) => ({
  id: subject,
  authority,
  subject,
  classLevel,
  version: 1,
  sha256: "",
});

test("the student's subjects with a syllabus are offered, or all examined subjects if there are none", () => {
  const entries = [entry("waec", "physics"), entry("jamb", "biology"), entry("nerdc", "music", "ss1")];
  expect(subjectsWithSyllabus(entries, ["physics", "art", "physics"])).toEqual(["physics"]);
  expect(subjectsWithSyllabus(entries, ["art"])).toEqual(["biology", "physics"]);
});

test.each([
  [entry("jamb", "biology"), "JAMB"],
  [entry("nerdc", "biology", "ss1"), "Class (SS1)"],
  [entry("nabteb", "biology"), "NABTEB"],
])("a syllabus is named after its exam body or class", (document, label) => {
  expect(documentLabel(document)).toBe(label);
});
