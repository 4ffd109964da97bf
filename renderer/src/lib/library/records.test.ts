import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { getCompletedLessons, markLessonCompleted, unitLabel } from "./library-progress.ts";
import { loadReaderPrefs, saveReaderPrefs } from "./reader-prefs.ts";
import { finishReading, getReadingProgress, saveReadingProgress } from "./reading-progress.ts";

test("the furthest point of a note is kept beside the place where the student stopped", () => {
  saveReadingProgress("cells", 60.4, 800);
  expect(saveReadingProgress("cells", 10, 120.6)).toMatchObject({
    percent: 60,
    offset: 121,
    completed: false,
  });
  expect(saveReadingProgress("cells", 92, 900).completed).toBe(true);
  expect(saveReadingProgress("cells", 5, -3)).toMatchObject({ percent: 92, offset: 0, completed: true });
  saveReadingProgress("roots", 30, 500);
  expect(finishReading("roots")).toMatchObject({ percent: 100, offset: 500, completed: true });
  expect(getReadingProgress("constructor")).toBeUndefined();
});

test("an invalid preference is replaced by its default, and the others stay", () => {
  localStorage.setItem("vazuzevu_reader_prefs", '{"fontStep":7,"widthStep":2,"serif":1}');
  expect(loadReaderPrefs()).toEqual({ fontStep: 1, widthStep: 2, serif: false });
  saveReaderPrefs({ serif: true });
  expect(loadReaderPrefs()).toEqual({ fontStep: 1, widthStep: 2, serif: true });
});

test("a subject's finished notes and videos are kept once each, under its name", () => {
  for (const id of ["a", "b", "a"]) markLessonCompleted("Further  Mathematics", id);
  expect(localStorage.getItem("library_progress_further-mathematics")).toBe('["a","b"]');
  expect(getCompletedLessons("further mathematics")).toEqual(new Set(["a", "b"]));
  leaveStorageFree(0);
  expect(() => markLessonCompleted("further mathematics", "a long id")).toThrow();
});

test.each([
  ["cell-biology", "Cell Biology"],
  ["unit-3-forces", "Unit 3 Forces"],
  ["ss2_algebra", "Ss2_algebra"],
])("the unit %s is called %s", (id, label) => {
  expect(unitLabel(id)).toBe(label);
});
