/*
 * Tests the syllabus from the stored row up to the page. The first tests call the functions for
 * rows, layout and zooming directly, with sizes that can be worked out by hand. The last one loads
 * the page with a replaced database and a faked element width, and follows the open topic through
 * changes of exam body and view.
 */
import { findByRole, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import type { LegacySyllabusRow } from "../../../../core/db/rows.ts";
import { mapLayout } from "./map-layout.ts";
import { AS_DRAWN, fitted, zoomed } from "./map-view.ts";
import { examinedBy, shortPart, topicOf } from "./syllabus-rows.ts";

/**
 * Optional columns are null unless a test sets them, so each test names only what it is about.
 */
const row = (id: string, fields: Partial<LegacySyllabusRow> = {}): LegacySyllabusRow => ({
  id,
  part: null,
  topic: `Topic ${id}`,
  content: null,
  subtopics: null,
  objectives: null,
  keywords: null,
  exam_bodies: null,
  ...fields,
});
/** Creates a topic with this number of subtopics. */
const withParts = (count: number) => topicOf(row("a", { subtopics: JSON.stringify(Array(count).fill("x")) }));

// A null or unreadable list becomes null, which matches each exam body. An empty list stays a list
// and matches none.
test.each([
  ["everybody's, when none is named", null, true],
  ["everybody's, when the list can't be read", "[waec", true],
  ["nobody's, when the list is empty", "[]", false],
  ["of those that are named", '["waec","jamb"]', true],
  ["of no other", '["waec"]', false],
])("a topic is %s", (_case, exam_bodies, isJambs) => {
  expect(examinedBy("jamb", [topicOf(row("a", { exam_bodies }))])).toHaveLength(isJambs ? 1 : 0);
});

test("a part is shown without its section", () => {
  expect(shortPart("Section A: Part II: Mechanics")).toBe("Mechanics");
  // "Part" must be followed by a space and a number to be removed, so this word stays whole.
  expect(shortPart("Partnership: trade")).toBe("Partnership: trade");
});

test("the map has room for each topic's parts, and the first half of the topics is on its right", () => {
  const heightWith = (...counts: number[]) => mapLayout(counts.map(withParts)).height;
  // The least height is 64 + 40 + 80 = 184. Five subtopics need a block of 5 * 36 - 6 + 10 = 184,
  // which makes 264 with the margins. With three topics, the first two share the right side: 184 +
  // 14 + 52 + 80 = 330.
  expect([heightWith(0), heightWith(1), heightWith(5), heightWith(5, 0, 2)]).toEqual([184, 184, 264, 330]);
  const { width, topics } = mapLayout([0, 2, 0].map(withParts));
  expect([width, topics.map(({ left, top }) => [left, top])]).toEqual([
    1072,
    [
      [682, 40],
      [682, 118],
      [190, 85],
    ],
  ]);
  // The second topic's middle is at 144 and its two subtopics are 66 high together, so they start
  // at 111 and follow 36 apart.
  expect(topics[1]?.pills.map(({ left, top }) => [left, top])).toEqual([
    [894, 111],
    [894, 147],
  ]);
  // On the left the line runs backwards, so the bend is negative: 0.55 * (358 - 430) = -39.6.
  expect(topics[2]?.path).toBe("M430 111C390.4 111 397.6 111 358 111");
});

test("the map is at most as wide as its window, and zooming has limits", () => {
  const map = { width: 1072, height: 400 };
  expect(fitted(map, { width: 1272, height: 620 })).toEqual({ scale: 1, x: 100, y: 110 });
  // (288 - 20) / 1072 is 0.25, which is below the 0.28 that zooming stops at.
  expect(fitted(map, { width: 288, height: 620 }).scale).toBe(0.25);
  const anchor = { x: 200, y: 100 };
  expect(zoomed(AS_DRAWN, 0.5, anchor)).toEqual({ scale: 1.5, x: -100, y: -50 });
  const largest = { scale: 2.8, x: 7, y: 7 };
  // At the limit the scale doesn't grow, so the position mustn't shift either.
  expect(zoomed(largest, 0.15, anchor)).toEqual(largest);
});

test("changing the exam body closes the open topic, and a map drawn while hidden is fitted once it is visible", async () => {
  history.replaceState(null, "", "?subject=Biology");
  // A width of 0 stands for a hidden map. The getter is replaced on the prototype, so it also
  // applies to elements the page creates later.
  const width = vi.spyOn(Element.prototype, "clientWidth", "get").mockReturnValue(0);
  const { db } = await import("../../../../core/db/db.ts");
  vi.spyOn(db, "init").mockResolvedValue();
  vi.spyOn(db, "getSyllabus").mockReturnValue([
    row("1", { content: "<i>All</i>", exam_bodies: '["waec"]' }),
    row("2", { subtopics: '["Only"]', objectives: '["Know it"]' }),
  ]);
  const page = document.body;
  await import("./syllabus.ts");
  const waec = await findByRole(page, "button", { name: "WAEC" });
  expect(getByText(page, "1 subtopics")).toBeVisible();
  await userEvent.click(page.querySelector("summary") as HTMLElement);
  expect(page.querySelector("details[open]")).not.toBeNull();
  await userEvent.click(waec);
  expect(page.querySelector("details[open]")).toBeNull();

  // (556 - 20) / 1072 gives the scale of 0.5 expected below.
  width.mockReturnValue(556);
  await userEvent.click(getByRole(page, "button", { name: "Mind map" }));
  expect(page.querySelector<HTMLElement>(".layer")?.style.transform).toContain("scale(0.5)");
  await userEvent.click(getByRole(page, "button", { name: "Topic 1" }));
  // The tags are expected as visible text, so content must not be parsed as HTML.
  expect(page.querySelector(".detail .about")).toHaveTextContent("<i>All</i>");
  await userEvent.click(getByRole(page, "button", { name: "JAMB" }));
  // Topic 1 belongs to WAEC only, so it may stay neither open nor highlighted under JAMB.
  expect(page.querySelector(".detail.open, .chosen")).toBeNull();
});
