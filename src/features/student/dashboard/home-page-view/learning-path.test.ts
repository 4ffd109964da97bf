import { afterEach, expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";
import { LearnModules } from "../../../../core/data/modules/biology.ts";
import { lpBuildNodes, lpDownloadedSubjects, nodeToShow, progressLine } from "./learning-path.ts";

const now = new Date("2026-10-05T12:00:00.000Z");
const testedHoursAgo = (hours: number) => [
  result(new Date(now.getTime() - hours * 3_600_000).toISOString(), { Biology: [question("a", 0)] }),
];

afterEach(() => localStorage.clear());

test("subjects are those on this computer, under the names that students know", () => {
  stored.userStats.write({ subjects: ["Biology", "Physics", "Further Math"] });
  expect(lpDownloadedSubjects()).toEqual(["Biology", "Physics", "Further Math"]);
  stored.contentVersions.write({
    "further-mathematics": {},
    biology: {},
    chemistry: {},
    "home-economics": {},
  });
  expect(lpDownloadedSubjects()).toEqual(["Biology", "Further Math", "Chemistry", "Home Economics"]);
});

test("a subject that was begun is shown before one that wasn't, until all its lessons are done", () => {
  const shown = () => nodeToShow(lpBuildNodes(["Physics", "biology", "Biology", "Knitting"]));
  expect(shown()).toMatchObject({ subject: "Physics", doneCount: 0, pct: 0, placementDone: false });
  const lessons = LearnModules.getLessonSequence("Biology");
  stored.playedLessonsOf("biology").write(lessons.slice(0, 1));
  expect(shown()).toMatchObject({ subject: "biology", doneCount: 1, current: { id: lessons[1] } });
  stored.playedLessons.write(lessons);
  expect(shown()).toMatchObject({ subject: "Physics" });
});

test.each([
  [3, 10, 30, "3/10 lessons · Last studied yesterday · 42m left"],
  [0, 10, 47, "0/10 lessons · Last studied yesterday · 1h left"],
  [0, 15, 49, "0/15 lessons · Last studied 2 days ago · 2h left"],
  [4, 4, 1, "4/4 lessons · Last studied today"],
])("%i of %i lessons, tested %i hours ago: %s", (doneCount, total, hours, line) => {
  const node = { subject: "Biology", doneCount, total, pct: 0, current: undefined, placementDone: true };
  expect(progressLine(node, testedHoursAgo(hours), now)).toBe(line);
});
