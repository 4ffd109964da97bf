import { findByRole, getByRole, getByText, queryAllByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import type { LegacyLibraryRow } from "../../../../core/db/rows.ts";

const page = document.body;
const press = async (name: string | RegExp) => userEvent.click(await findByRole(page, "button", { name }));
const item = (id: string, fields: Partial<LegacyLibraryRow> = {}): LegacyLibraryRow => ({
  id,
  subject: "biology",
  unit_id: "cells",
  title: `Item ${id}`,
  type: "notes",
  content: "",
  videoUrl: "",
  quiz: null,
  ...fields,
});

beforeEach(() => {
  vi.resetModules();
  page.replaceChildren();
  vi.stubGlobal("scrollTo", () => {});
  stored.finishedReadings("Biology").remove();
});

async function open(...items: LegacyLibraryRow[]) {
  history.replaceState(null, "", "?subject=Biology");
  const { db } = await import("../../../../core/db/db.ts");
  vi.spyOn(db, "init").mockResolvedValue();
  vi.spyOn(db, "getLibraryUnits").mockReturnValue([
    { unit_id: "section-c-cells", lesson_count: items.length },
    { unit_id: "", lesson_count: 2 },
    { unit_id: "genes", lesson_count: 1 },
  ]);
  vi.spyOn(db, "getLibraryUnit").mockReturnValue(items);
  await import("./library.ts");
}

test("shown items count as completed, and the back link of a unit leads to the list of units", async () => {
  await open(item("1"), item("2"), item("3"));
  await press(/^Section C Cells/);
  expect(getByText(page, "1/3 complete")).toBeVisible();
  await press("Next");
  await press(/^Item 3/);
  expect(getByRole(page, "button", { name: "Next" })).toBeDisabled();
  expect(stored.finishedReadings("Biology").read()).toEqual(["1", "2", "3"]);

  await userEvent.click(getByRole(page, "link", { name: "Learn" }));
  expect(getByText(page, "3 / 4 Complete")).toBeVisible();
  await userEvent.type(getByRole(page, "searchbox"), "GEN");
  expect(queryAllByRole(page, "button").map(({ textContent }) => textContent)).toEqual([
    "GenesBiology1 Lessons",
  ]);
});

test("scripts in notes and links are removed, and tables stay", async () => {
  const content = '# <img src=x onerror="alert(1)">\nH<sub>2</sub>O <script>alert(1)</script>';
  const video = { type: "video", title: "<b>Title</b>", content };
  await open(
    item("1", { ...video, videoUrl: "javascript:alert(1)" }),
    item("2", { ...video, videoUrl: "https://videos.example/embed/1" }),
  );
  await press(/^Section C Cells/);
  expect(page.querySelector("iframe, [onerror], script")).toBeNull();
  expect(page.querySelector("sub")).toHaveTextContent("2");
  expect(getByRole(page, "heading", { name: "<b>Title</b>" })).toBeVisible();
  await press("Next");
  expect(page.querySelector("iframe")?.src).toBe("https://videos.example/embed/1");
});

test("formulas may stand between single dollar signs, and amounts of money stay", async () => {
  const content = '$x^2$ costs $5 or $10 <a href="https://books.example/?at=$y$">here</a>';
  const quiz = [{ q: "What is $y^2$?", options: ["$1"], ans: 0 }];
  await open(item("1", { content }), item("2", { type: "quiz", quiz }));
  await press(/^Section C Cells/);
  const formulas = () => [...page.querySelectorAll("[role=math]")].map(({ ariaLabel }) => ariaLabel);
  expect(formulas()).toEqual(["x²"]);
  expect(page.querySelector("article")).toHaveTextContent("costs $5 or $10");
  expect(getByRole(page, "link", { name: "here" })).toHaveAttribute("href", "https://books.example/?at=$y$");
  await press("Next");
  expect(formulas()).toEqual(["y²"]);
});

test("a quiz says for each question how it was answered", async () => {
  const options = ["One", "Two", "Three & <more>"];
  const quiz = [
    { q: "a", options, ans: 2 },
    { q: "b", options, ans: "2" },
    { q: "c", options, ans: 0 },
    { q: "d", ans: 0 },
  ];
  await open(item("1", { type: "quiz", quiz }));
  await press(/^Section C Cells/);
  const radios = queryAllByRole(page, "radio");
  for (const at of [0, 5]) await userEvent.click(radios[at] as HTMLElement);
  await press("Check Answers");
  expect([...page.querySelectorAll(".feedback")].map(({ textContent }) => textContent)).toEqual([
    "✗ Incorrect — Answer: Three & <more>",
    "✓ Correct!",
    "Please select an answer.",
    "Please select an answer.",
  ]);
});
