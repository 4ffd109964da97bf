import { getByRole, getByText, queryByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { db } from "../../../../core/db/db.ts";
import type { LegacyQuestionRow } from "../../../../core/db/rows.ts";
import { placementOf, sampleQuestions } from "./placement.ts";

const row = (place: number, others: object = {}) =>
  ({
    id: `q${place}`,
    question_text: `Question text ${place}`,
    options: JSON.stringify({ a: "Yes", b: "", c: "No", d: "" }),
    correct_answer: "C",
    ...others,
  }) as LegacyQuestionRow;
const rows = (count: number) => Array.from({ length: count }, (_, at) => row(at + 1));
const idsOf = (drawn: LegacyQuestionRow[]) => sampleQuestions(drawn).map(({ id }) => id);

beforeEach(() => {
  vi.spyOn(db, "init").mockResolvedValue();
  vi.resetModules();
  document.body.replaceChildren();
});

test("the quiz takes some questions of each third of the draw, and fewer from a short one", () => {
  expect(idsOf(rows(60)).join(" ")).toBe("q1 q2 q3 q21 q22 q23 q24 q41 q42 q43");
  expect(idsOf(rows(41))).toHaveLength(8);
  expect(idsOf([row(1, { group_id: "passage" }), row(2, { image_url: "x.png" }), row(3)])).toEqual(["q3"]);
  const everySecondOnAPoem = rows(60).map((row, at) => (at % 2 ? row : { ...row, group_id: "poem" }));
  expect(idsOf(everySecondOnAPoem)).toHaveLength(10);
});

test.each([
  [7, 10, "Solid foundation"],
  [2, 3, "Building up"],
  [4, 10, "Building up"],
  [1, 3, "Needs practice"],
])("%d of %d: %s", (score, total, level) => {
  expect(placementOf(score, total, new Date(0)).level).toBe(level);
});

test("an answer counts once it is confirmed, and the result is stored under the subject's name and slug", async () => {
  const { db: pageDb } = await import("../../../../core/db/db.ts");
  vi.spyOn(pageDb, "init").mockResolvedValue();
  vi.spyOn(pageDb, "getPracticeQuestions").mockReturnValue(rows(2));
  history.replaceState(null, "", "?subject=English%20Language");
  await import("./placement-quiz.ts");
  const press = (name: string) => userEvent.click(getByRole(document.body, "button", { name }));

  await press("Start Quiz");
  expect(getByText(document.body, "Question text 1")).toBeVisible();
  expect(queryByRole(document.body, "button", { name: "Confirm" })).toBeNull();
  await press("A Yes");
  await press("C No");
  await press("Confirm");
  await press("Next Question");
  await press("A Yes");
  await press("Confirm");
  expect(localStorage.getItem("placement_done_English Language")).toBeNull();
  await press("See Results");

  expect(getByText(document.body, "Building up")).toBeVisible();
  expect(localStorage.getItem("placement_done_English Language")).toBe("true");
  expect(JSON.parse(localStorage.getItem("placement_result_english-language") ?? "")).toMatchObject({
    score: 1,
    total: 2,
    pct: 50,
  });
});

test("a subject without questions says so", async () => {
  const { db: pageDb } = await import("../../../../core/db/db.ts");
  vi.spyOn(pageDb, "init").mockRejectedValue(new Error("no bank"));
  await import("./placement-quiz.ts");
  await userEvent.click(getByRole(document.body, "button", { name: "Start Quiz" }));
  expect(getByText(document.body, "No questions available for English Language yet.")).toBeVisible();
});
