import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { PracticalsScreen } from "./practicals-screen.tsx";

const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));

test("an experiment's steps can be ticked, and starting again clears them", async () => {
  stored.subjectCatalog.write({ subjects: [{ slug: "biology", name: "Life science" }] });
  stored.userStats.write({ subjects: ["Physics", "Life science"] });
  stored.syncedPracticals.write([
    {
      id: "yam",
      subjectSlug: "biology",
      title: "Yam in salt",
      topic: "",
      examBodies: ["WAEC", "NECO"],
      durationMins: 30,
      objective: "To see **osmosis** in \\(2^3\\) strips",
      steps: ["Cut the yam", { instruction: "Add salt", note: "A spoonful" }, {}],
    },
  ]);
  renderPage(<PracticalsScreen />, { path: "/practicals?subject=Chemistry" });
  expect(screen.getByText("No practicals for Physics yet")).toBeVisible();
  await press("Life science");
  await press(/^Yam in salt/);
  expect(screen.getByText("30 min · WAEC, NECO")).toBeVisible();
  expect(screen.getByRole("math").closest(".katex")).toBeVisible();
  await press(/Cut the yam/);
  await press(/Add salt.*A spoonful/);
  await press(/Cut the yam/);
  expect(screen.getByText("1/3 done")).toBeVisible();
  await press(/^Yam in salt/);
  expect(screen.getByText("0/3 done")).toBeVisible();
});
