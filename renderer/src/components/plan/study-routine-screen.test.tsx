import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { loadStudyPlan } from "~/lib/plan/study-routine.ts";
import { stored } from "~/lib/storage/stored.ts";
import { Toaster } from "../toaster.tsx";
import { StudyRoutineScreen } from "./study-routine-screen.tsx";

test("a study routine without a day isn't saved", async () => {
  stored.userStats.write({ studyDays: ["mon"] });
  renderPage(
    <>
      <StudyRoutineScreen />
      <Toaster />
    </>,
  );
  for (const name of ["Monday", "Save Study Plan"]) {
    await userEvent.click(screen.getByRole("button", { name }));
  }
  expect(await screen.findByText("Choose at least one study day.")).toBeVisible();
  expect(loadStudyPlan().activeDays).toEqual(["mon"]);
});

test("a study routine takes effect after saving, and an error says if saving failed", async () => {
  stored.userStats.write({ subjects: ["Biology"], studyGoalHours: 3 });
  renderPage(
    <>
      <StudyRoutineScreen />
      <Toaster />
    </>,
  );
  const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
  await userEvent.click(screen.getByRole("radio", { name: /^Casual/ }));
  await press("Sunday");
  expect(screen.getByText("6 days selected")).toBeVisible();
  expect(loadStudyPlan().goalHours).toBe(3);

  leaveStorageFree(0);
  await press("Save Study Plan");
  expect(await screen.findByText(/can't be stored/)).toBeVisible();
  expect(loadStudyPlan().goalHours).toBe(3);

  localStorage.removeItem("filler");
  await press("Save Study Plan");
  expect(await screen.findByText(/^Study plan saved/)).toBeVisible();
  expect(loadStudyPlan()).toEqual({
    template: "casual",
    goalHours: 1,
    activeDays: ["mon", "tue", "wed", "thu", "fri", "sun"],
  });
});
