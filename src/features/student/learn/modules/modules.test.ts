import { getAllByRole, getByRole, getByText } from "@testing-library/dom";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";

beforeEach(() => {
  vi.resetModules();
  document.body.replaceChildren();
});

async function open(subject: string) {
  history.replaceState(null, "", `?subject=${subject}`);
  await import("./modules.ts");
}
const rowOf = (lesson: string) => getByText(document.body, lesson).closest("a");
const heading = () => getByRole(document.body, "heading", { level: 1 }).textContent;

test("the first unfinished lesson is next, and a student who has finished it sees the one after", async () => {
  stored.playedLessons.write(["biology-cell-structure"]);
  await open("Biology");
  expect(rowOf("The parts of a cell")).toHaveTextContent("Done");
  expect(rowOf("Mitosis and meiosis")).toHaveClass("now");
  expect(rowOf("Genes, chromosomes and features")).toHaveTextContent(/^3/);
  stored.playedLessonsOf("biology").write(["biology-cell-division"]);
  window.dispatchEvent(new Event("focus"));
  expect(rowOf("Genes, chromosomes and features")).toHaveClass("now");
  expect(getByText(document.body, "2/8 completed")).toBeVisible();
  // The list of lessons that were completed in the renderer's pages.
  stored.completedLessons.write(["biology-photosynthesis", "biology-cell-division"]);
  window.dispatchEvent(new Event("focus"));
  expect(getByText(document.body, "3/8 completed")).toBeVisible();
});

test("a subject that is named by its slug has its own modules and name", async () => {
  stored.playedLessons.write(["english-comprehension"]);
  await open("english-language");
  expect(heading()).toBe("English Language Lessons");
  expect(
    getByText(document.body, "You've mastered all 1 English Language lessons in this series."),
  ).toBeVisible();
});

test("a subject without lessons leads back to the learn hub", async () => {
  await open("Government");
  expect(heading()).toBe("Government Lessons");
  expect(getAllByRole(document.body, "link", { name: "Back to Learn" })).toHaveLength(2);
});
