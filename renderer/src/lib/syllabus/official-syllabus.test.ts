import { beforeEach, expect, test } from "vitest";
import type { SyllabusNode } from "#common/api/syllabus.ts";
import { answerRequests, type Call, disconnect } from "#tests/server.ts";
import { removeDoc } from "../learn/records/store.ts";
import {
  nodeText,
  refsForSubject,
  syllabusDocument,
  syllabusManifest,
  syllabusTopics,
} from "./official-syllabus.ts";

const entry = (authority: string, subject: string, classLevel?: string) => ({
  id: [authority, classLevel, subject].filter(Boolean).join("-"),
  authority,
  subject,
  classLevel,
  version: 1,
  sha256: "first",
});

const line = (id: string, parent?: string, more?: Partial<SyllabusNode>): SyllabusNode => ({
  id,
  parent,
  depth: 0,
  kind: "topic",
  marker: "",
  title: `Line ${id}`,
  ...more,
});

const documents = [entry("jamb", "biology"), entry("nerdc", "biology", "ss1")];
const outlines: Record<string, SyllabusNode[]> = {
  "/syllabus/jamb/biology": [line("heading", undefined, { kind: "section" })],
  "/syllabus/nerdc/ss1/biology": [
    line("part", undefined, { kind: "section" }),
    line("cells", "part", { title: "Cells;" }),
    ...Array.from({ length: 20 }, (_, place) => line(`${place}`, "cells")),
    line("x", "part", { title: "X." }),
    line("lost", "nowhere"),
  ],
};

let release: string;
let calls: Call[];
beforeEach(async () => {
  for (const id of ["manifest", ...documents.map(({ id }) => id)]) await removeDoc(`syl:${id}`, "syllabus");
  release = "first";
  calls = answerRequests(({ path }) => {
    if (path === "/syllabus/manifest") return [200, { data: { documents } }];
    const [, , authority = "", ...rest] = path.split("/");
    const document = {
      ...entry(authority, rest.at(-1) ?? "", rest.length > 1 ? rest[0] : undefined),
      authority: { name: authority },
      release: { sha256: release },
      outline: outlines[path],
    };
    return outlines[path] ? [200, { data: document }] : [404];
  });
});

test("a syllabus that was opened before opens offline, and is downloaded again only if it has changed", async () => {
  const [jamb = entry("", "")] = await syllabusManifest();
  const first = await syllabusDocument(jamb);
  expect(first?.outline).toHaveLength(1);
  expect(await syllabusDocument(jamb)).toEqual(first);
  expect(calls.map(({ path }) => path)).toEqual(["/syllabus/manifest", "/syllabus/jamb/biology"]);

  release = "second";
  expect((await syllabusDocument({ ...jamb, sha256: "second" }))?.release.sha256).toBe("second");
  disconnect();
  expect(await syllabusManifest()).toEqual(documents);
  expect((await syllabusDocument({ ...jamb, sha256: "third" }))?.release.sha256).toBe("second");
  expect(await syllabusDocument(entry("waec", "biology"))).toBeNull();
});

test("topics come from the first document that has any, with their first parts", async () => {
  const topics = await syllabusTopics("biology");
  expect(topics).toMatchObject([{ id: "cells", title: "Cells" }]);
  expect(topics[0]?.subtopics).toHaveLength(14);
  expect(await syllabusTopics("chemistry")).toEqual([]);
});

test("a subject's documents are found under its other name, exam bodies before classes", () => {
  const entries = [
    entry("nerdc", "english-language", "ss2"),
    entry("neco", "use-of-english"),
    entry("nerdc", "use-of-english", "ss1"),
    entry("jamb", "use-of-english"),
    entry("waec", "civic-education"),
  ];
  const found = (slug: string) => refsForSubject(entries, slug).map(({ id }) => id);
  expect(found("english-language")).toEqual([
    "jamb-use-of-english",
    "neco-use-of-english",
    "nerdc-ss1-use-of-english",
    "nerdc-ss2-english-language",
  ]);
  expect(found("citizenship-and-heritage-studies")).toEqual([]);
});

test.each([
  ["Cells;", "Cells"],
  ["Cells: ", "Cells"],
  [" The cell.;", "The cell."],
])("the syllabus line %j is shown as %j", (title, text) => {
  expect(nodeText(line("a", undefined, { title }))).toBe(text);
});
