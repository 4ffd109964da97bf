import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { MockExamScreen } from "./mock-exam-screen.tsx";

test("a mock says which subjects have fewer questions than it asks for", async () => {
  const available: Record<string, number> = { Physics: 50, Commerce: 15 };
  stored.userStats.write({ subjects: ["Physics", "Commerce", "Music"] });
  vi.stubGlobal("vazuzevu", {
    query: {
      getPracticeYearCounts: async (subject: string) =>
        subject in available ? [{ year: "", count: available[subject] }] : [],
    },
  });
  renderPage(<MockExamScreen />);
  await userEvent.click(screen.getByRole("radio", { name: /^WAEC/ }));
  for (const name of ["Physics", "Commerce", "Music"]) {
    await userEvent.click(screen.getByRole("button", { name }));
  }
  await screen.findByText("Not on this computer yet, so left out of the paper: Music.");
  expect(screen.getAllByText(/available|objective questions/).map(({ textContent }) => textContent)).toEqual([
    "Only 15 questions are available — this subject will have 15.",
  ]);
  expect(screen.getByText("150")).toBeVisible();
});
