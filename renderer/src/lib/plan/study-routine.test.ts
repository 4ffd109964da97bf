import { expect, test } from "vitest";
import { disconnect } from "#tests/server.ts";
import { saveSession } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import { loadStudyPlan, saveStudyPlan, weeklyFocus, withDayToggled } from "./study-routine.ts";

test.each([
  ["nothing", {}, 2, ["mon", "tue", "wed", "thu", "fri"]],
  ["the goal of the first day", { dailyGoalHours: 4, studyDays: [] }, 4, ["mon", "tue", "wed", "thu", "fri"]],
  ["a routine", { dailyGoalHours: 4, studyGoalHours: 1.5, studyDays: ["sun", "mon"] }, 1.5, ["mon", "sun"]],
])("with %s stored the student studies as expected", (_case, stats, goalHours, activeDays) => {
  expect(loadStudyPlan(stats)).toMatchObject({ goalHours, activeDays });
});

test("a new routine leaves the rest of the student's record alone", () => {
  stored.userStats.write({ name: "Ada", subjects: ["Physics"] });
  saveStudyPlan({ template: "casual", goalHours: 1, activeDays: withDayToggled(["mon", "sun"], "wed") });
  expect(stored.userStats.read()).toEqual({
    name: "Ada",
    subjects: ["Physics"],
    planTemplate: "casual",
    studyGoalHours: 1,
    studyDays: ["mon", "wed", "sun"],
  });
});

test("only a chosen goal is sent to the account, which may have a newer one than this computer", () => {
  disconnect();
  saveSession("token", "refresh", undefined, { id: "ada" });
  const sent = () => stored.profileOutbox.read().map(({ fields }) => fields);
  saveStudyPlan({ ...loadStudyPlan(), activeDays: ["sat"] });
  expect(sent()).toEqual([]);
  saveStudyPlan({ ...loadStudyPlan(), goalHours: 3 });
  expect(sent()).toEqual([{ dailyGoalHours: 3 }]);
  stored.profileOutbox.remove();
  saveStudyPlan({ ...loadStudyPlan(), template: "intensive" });
  expect(sent()).toEqual([{ dailyGoalHours: 3 }]);
});

test.each([
  [null, ["Biology", "Physics", "Biology"]],
  ["physics", ["Physics", "Biology", "Physics"]],
  ["Geography", ["Geography", "Biology", "Physics"]],
])("the subjects take turns; the student came for %s", (wanted, turns) => {
  const focus = weeklyFocus(["mon", "wed", "fri"], ["Biology", "Physics"], wanted);
  expect(focus.map(({ subject }) => subject)).toEqual(turns);
});
