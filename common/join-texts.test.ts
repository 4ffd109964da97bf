import { expect, test } from "vitest";
import { joinTexts } from "./join-texts.ts";

const finished = (id: string) => ({ id, score: 5 });
const read = (percent: number, updatedAt: number) => ({ percent, updatedAt });

test.each<[string, unknown, unknown, unknown]>([
  [
    "results of both, newest first",
    [finished("lost"), finished("old")],
    [finished("new"), finished("old")],
    [finished("new"), finished("lost"), finished("old")],
  ],
  [
    "each note as it was read last",
    { cells: read(90, 2), heat: read(20, 1) },
    { cells: read(10, 1), waves: read(50, 3) },
    { cells: read(90, 2), heat: read(20, 1), waves: read(50, 3) },
  ],
  [
    "one running test, not a mixture",
    { startedAt: "8:00", run: { answers: ["A"] } },
    { startedAt: "9:00" },
    { startedAt: "9:00" },
  ],
])("joined values have %s", (_what, earlier, later, joined) => {
  expect(JSON.parse(joinTexts(JSON.stringify(earlier), JSON.stringify(later)))).toEqual(joined);
});

test("of two plain texts, the later one stays", () => {
  expect(joinTexts("light", "dark")).toBe("dark");
});
