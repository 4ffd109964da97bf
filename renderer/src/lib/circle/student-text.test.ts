import { expect, test } from "vitest";
import { growthOf } from "#tests/growth.ts";
import { plainText, safeMarkdown } from "./student-text.ts";

test.each([
  ["![a cat](https://x.example/cat.png) and [me](javascript:alert(1))", "a cat and me", "a cat and me"],
  ["[the page](https://x.example/a)", "the page", "[the page](https://x.example/a)"],
  ["one<br>two <b onclick='x()'>three</b>", "one two three", "onetwo three"],
  // "<" and ">" in mathematics aren't tags.
  [
    String.raw`if a<b and c>d, then \(a<b\) is **not** c>d`,
    String.raw`if a<b and c>d, then \(a<b\) is not c>d`,
    null,
  ],
  // A formula in brackets isn't a link, and a line break in a formula isn't another formula.
  ["\\[x^2\\](area)", "\\(x^2\\)(area)", "\\(x^2\\)(area)"],
  ["\\(a\\\\[2pt]b\\) or \\[c\\]", "\\(a\\\\[2pt]b\\) or \\(c\\)", "\\(a\\\\[2pt]b\\) or \\(c\\)"],
  ["2*3*(4 * 5) is *not* 12", "2∗3∗(4 ∗ 5) is *not* 12", "2∗3∗(4 ∗ 5) is *not* 12"],
  ["&amp;lt; is written &lt;", "&lt; is written <", null],
  ["## Steps\n> 1.  Read\n\n\n\n2. `Write`", "Steps\n1. Read\n\n2. Write", null],
])("%j is shown without its markup", (written, preview, inFull) => {
  expect(plainText(written)).toBe(preview);
  expect(safeMarkdown(written)).toBe(inFull ?? written);
});

test.each(["[a](", "<a ", "![", "<a b=c ", "\\(", "\\[", "\\\\["])(
  "a long text of %j is read once",
  (piece) => {
    const text = piece.repeat(50_000 / piece.length);
    expect(growthOf((long) => safeMarkdown(plainText(long)), text)).toBeLessThan(4);
  },
);
