import { expect, test } from "vitest";
import { areTracksComplete, isValidExamDate, migrateLegacyTracks, nearestTrack } from "./exam-tracks.ts";

const today = "2026-05-02";
const track = (examType: string, examDate: string | null = null) => ({ examType, examDate, subjects: [] });

test.each([
  ["the soonest still to come", [track("WAEC", "2026-06-01"), track("JAMB", today)], "JAMB"],
  ["the first of two on one day", [track("WAEC", "2026-06-01"), track("NECO", "2026-06-01")], "WAEC"],
  ["a past one when nothing else is dated", [track("JAMB"), track("WAEC", "2026-05-01")], "WAEC"],
  ["none without a date", [track("JAMB")], undefined],
])("the nearest exam is %s", (_rule, tracks, expected) => {
  expect(nearestTrack(tracks, today)?.examType).toBe(expected);
});

test("an exam date is a full day that has not passed", () => {
  const dates = [today, "2026-05-01", "2026-6-1", "2027-02-31", "", null];
  expect(dates.filter((date) => isValidExamDate(date, today))).toEqual([today]);
  expect(areTracksComplete([])).toBe(false);
});

test("an exam that has begun keeps its date, but gets no other past one", () => {
  const before = [track("WAEC", "2026-04-28"), track("JAMB")];
  expect(areTracksComplete([track("WAEC", "2026-04-28")], before, today)).toBe(true);
  expect(areTracksComplete([track("WAEC", "2026-04-27")], before, today)).toBe(false);
  expect(areTracksComplete([track("NECO", "2026-04-28")], before, today)).toBe(false);
  expect(areTracksComplete([track("JAMB")], before, today)).toBe(false);
});

test("an older record's exams share its one date and its subjects", () => {
  const older = { exams: ["WAEC", "NECO"], examDate: "2026-06-01", subjects: ["Physics"] };
  const tracks = [
    { examType: "WAEC", examDate: "2026-06-01", subjects: ["Physics"] },
    { examType: "NECO", examDate: "2026-06-01", subjects: ["Physics"] },
  ];
  expect(migrateLegacyTracks(older)).toEqual(tracks);
  expect(migrateLegacyTracks({ ...older, examTracks: [{} as never] })).toEqual(tracks);
});
