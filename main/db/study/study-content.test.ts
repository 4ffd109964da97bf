import { beforeEach, expect, test } from "vitest";
import { openQuestionBank, type QuestionBank } from "../connection.ts";
import { libraryContent, syllabusContent } from "../schema.ts";
import { legacyStudyQueries } from "./legacy-study-queries.ts";
import { getLibraryItem, getLibraryUnit, getLibraryUnits, listLibraryItems } from "./library.ts";
import { getSkillUniverse, getSyllabus } from "./syllabus.ts";

let bank: QuestionBank;
beforeEach(() => {
  bank = openQuestionBank(":memory:");
});

test("a syllabus is that of one exam body, with the topics that belong to all", () => {
  const node = { subject: "biology", topic: "Cells" };
  bank
    .insert(syllabusContent)
    .values([
      { ...node, id: "n1", part: "A", examBodies: '["jamb","waec"]', keywords: '["cell"]' },
      { ...node, id: "n2", examBodies: '["jamb"]' },
      { ...node, id: "n3", keywords: "damaged" },
    ])
    .run();
  const idsFor = (body?: string | null) => getSyllabus(bank, "biology", body).map(({ id }) => id);
  expect(idsFor("WAEC")).toEqual(["n1", "n3"]);
  for (const every of ["all", "", null, undefined]) expect(idsFor(every)).toEqual(["n1", "n2", "n3"]);
  expect(getSyllabus(bank, "biology")[2]).toMatchObject({ keywords: [], examBodies: ["jamb"], part: null });
  expect(getSkillUniverse(bank, "biology")).toContainEqual({ skillId: "n2", topic: "Cells", part: "" });
  expect(legacyStudyQueries.getSyllabus(bank, "biology", "waec")[0]).toMatchObject({
    keywords: '["cell"]',
    exam_bodies: '["jamb","waec"]',
  });
  const idsIn = (table: string) => legacyStudyQueries.getContentIdsForSubject(bank, table, "biology");
  expect([idsIn("syllabus_content"), idsIn("student_profile")]).toEqual([["n1", "n2", "n3"], []]);
});

test("lists of notes and videos don't include the texts, which are read one by one", () => {
  const item = { subject: "biology", title: "Cells" };
  const quizData = '{"questions":[]}';
  bank
    .insert(libraryContent)
    .values([
      { ...item, id: "note", unitId: "u1", content: "é".repeat(900) },
      { ...item, id: "typed", unitId: "u1", type: "video" },
      { ...item, id: "untyped", type: null, videoUrl: "https://youtu.be/x" },
      { ...item, id: "quiz", type: "quiz", quizData },
    ])
    .run();
  expect(listLibraryItems(bank, "biology", "note")).toEqual([
    {
      id: "note",
      unitId: "u1",
      title: "Cells",
      type: "notes",
      videoUrl: "",
      length: 900,
      preview: "é".repeat(240),
    },
  ]);
  expect(listLibraryItems(bank, "biology", "video").map(({ id }) => id)).toEqual(["untyped", "typed"]);
  expect(getLibraryItem(bank, "note")?.content).toHaveLength(900);
  expect(getLibraryItem(bank, "quiz")?.quiz).toEqual({ questions: [] });
  expect(getLibraryItem(bank, "gone")).toBeNull();
  expect(getLibraryItem(bank, "typed")?.content).toBe("");
  expect(getLibraryUnit(bank, "biology", "u1")[1]).toMatchObject({
    id: "typed",
    videoUrl: "",
    content: null,
  });
  expect(getLibraryUnits(bank, "biology")).toEqual([
    { unitId: "u1", lessonCount: 2 },
    { unitId: null, lessonCount: 2 },
  ]);
  expect(legacyStudyQueries.getLibraryUnit(bank, "biology", "u1")[1]).toMatchObject({
    id: "typed",
    unit_id: "u1",
    videoUrl: "",
    quiz: null,
  });
});
