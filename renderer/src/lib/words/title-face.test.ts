import { expect, test } from "vitest";
import { titleFace } from "./title-face.ts";

test("only a title with a letter that the display face lacks is set in the text face", () => {
  const titles = ["Good evening, Ṣadé", "Ɓoye’s hub", "Newton’s “laws” – and so on…", "Chemistry −3"];
  expect(titles.map((title) => titleFace(title) !== "")).toEqual([true, true, false, false]);
});
