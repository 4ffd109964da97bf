import { renderHook, waitFor } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { question, running } from "~/test-data.ts";
import { events } from "../events.ts";
import { EMPTY_PREP, invalidatePrepScore, type SubjectPrep } from "../learn-engine/prep-score.ts";
import type { StudyTask } from "../plan/study-tasks.ts";
import { stored } from "../stored.ts";
import {
  completeHomeData,
  type HomeContext,
  homeSummary,
  readHomeData,
  standingIn,
  subjectInNeed,
} from "./home-data.ts";
import { useHomeData } from "./use-home-data.ts";

const now = new Date(2026, 4, 14, 12);

afterEach(() => {
  invalidatePrepScore();
});

test("home can be drawn from this computer alone", () => {
  const task = { id: "1", title: "Read", subject: null, dueDate: "2026-05-14", completed: false };
  stored.userStats.write({
    subjects: ["Biology"],
    examTracks: [{ examType: "JAMB", examDate: "2026-05-15", subjects: [] }],
  });
  stored.studyTasks.write([task, { ...task, id: "2", completed: true }] as StudyTask[]);
  const { context, subjects, prep } = readHomeData(now);
  expect({ subjects, prep }).toEqual({ subjects: ["Biology"], prep: null });
  expect(context).toMatchObject({
    exam: { name: "JAMB", daysLeft: 1, isSuggestion: false },
    hasSubjects: true,
    pendingTasks: [task],
    activeTest: null,
    mistakes: 0,
  });
});

test("home leads to a running test that comes back after a power cut", async () => {
  const { result } = renderHook(useHomeData);
  await waitFor(() => expect(result.current?.prep).toBeTruthy());
  stored.activeTest.write(running({ Biology: [question("a", 0), question("b", null)] }));
  events.historyUpdated.send();
  await waitFor(() => expect(result.current?.context.activeTest).toMatchObject({ answered: 1, total: 2 }));
});

test("the subject with the most cards due is named, the first of equals, and none without learning content", async () => {
  const due: Record<string, number> = { biology: 3, "english-language": 9, physics: 9 };
  vi.stubGlobal("vazuzevu", {
    query: {
      countDueFlashcards: async (subject: string) => {
        if (subject === "chemistry") throw new Error("Local database unavailable");
        return due[subject];
      },
    },
  });
  stored.userStats.write({ subjects: ["Chemistry", "Biology", "English Language", "Physics"] });
  const dueCards = async () => (await completeHomeData(readHomeData(now))).context.dueCards;
  expect(await dueCards()).toBeNull();
  stored.featureFlags.write({ learning_content_enabled: true });
  expect(await dueCards()).toEqual({ subject: "English Language", count: 9 });
});

test.each([
  ["are still to be downloaded", [], false],
  ["are on this computer", ["biology"], true],
])("subjects that the account knows %s", async (_where, installed, hasSubjects) => {
  vi.stubGlobal("vazuzevu", { query: { listInstalledSubjects: async () => installed } });
  stored.userStats.write({ subjects: ["Biology"] });
  expect((await completeHomeData(readHomeData(now))).context.hasSubjects).toBe(hasSubjects);
});

const exam = (daysLeft: number, isSuggestion = false) => ({ name: "JAMB", daysLeft, isSuggestion });

test.each([
  ["JAMB is today.", exam(0), null, 1],
  ["JAMB is tomorrow. 46% of your syllabus covered.", exam(1), 46, 0],
  ["JAMB in 116 days. 12-day streak.", exam(116), 0, 12],
  ["", exam(0, true), null, 1],
])("the summary reads %j", (summary, examAhead, coverage, streak) => {
  expect(homeSummary({ exam: examAhead, coverage, streak } as HomeContext)).toBe(summary);
});

test.each([
  ["Biology", [40, 50]],
  [null, [41, 50]],
  [null, [40]],
])("%s needs work when the subjects stand at %j", (subject, readiness) => {
  const bySubject = readiness.map(
    (pct, at) => ({ subject: at === 0 ? "Biology" : "Physics", pct }) as SubjectPrep,
  );
  expect(subjectInNeed({ ...EMPTY_PREP, empty: false, bySubject })).toBe(subject);
});

test("who has answered nothing yet has no readiness, though guesses would score", () => {
  const biology = { subject: "Biology", pct: 5, coverage: 0 } as SubjectPrep;
  const prep = { ...EMPTY_PREP, bySubject: [biology] };
  expect(standingIn("Biology", prep)).toBeUndefined();
  expect(standingIn("Biology", { ...prep, empty: false })).toBe(biology);
});
