import { expect, test } from "vitest";
import { growthOf } from "#tests/growth.ts";
import { type InlineRun, parseInline, plain } from "./inline-markup.ts";

/** Writes a run as its text, followed by a slash and its styles. */
const inShort = (run: InlineRun) =>
  run.t === "math" ? `$${run.tex}$` : run.v + (run.bold ? "/b" : "") + (run.italic ? "/i" : "");

test.each([
  ["both styles", "**bold** and *it*", ["bold/b", " and ", "it/i"]],
  ["a style that is never closed", "a **b", ["a ", "b/b"]],
  ["both at once", "***x***", ["x/b/i"]],
  ["asterisks between numbers are markers", "2 * 3 * 4", ["2 ", " 3 /i", " 4"]],
  ["formulas have no style", "\\( x^2\\) is **\\(y\\)** ok", ["$x^2$", " is ", "$y$", " ok"]],
  ["asterisks and line ends inside a formula are its own", "*a\\(b*\nc\\)d*", ["a/i", "$b*\nc$", "d/i"]],
  ["a formula that never ends is text", "a \\( b", ["a \\( b"]],
  ["an empty formula is text", "\\(\\)", ["\\(\\)"]],
  ["display formulas are not known", "$$a$$ \\[b\\]", ["$$a$$ \\[b\\]"]],
  ["nothing", "", []],
])("%s", (_case, md, runs) => {
  expect(parseInline(md).map(inShort)).toEqual(runs);
});

test.each([
  ["**The** area is \\(\\frac{1}{2}bh\\)", "The area is 1 over 2 bh"],
  ["\\(\\sqrt[3]{27} = 3\\)", "the 3 root of 27 = 3"],
  ["\\(x^{2} \\neq 4\\)", "x to the power 2 is not equal to 4"],
  ["\\(40^\\circ\\) and \\(9^{\\circ}\\text{C}\\)", "40° and 9°C"],
  ["\\(\\frac{4}{3 - \\sqrt5}\\)", "4 over (3 - root 5 )"],
  ["\\(\\frac{-b + c}{-2a}\\)", "(-b + c) over -2a"],
  ["\\(10^{-3}\\)", "10 to the power -3"],
  ["\\(\\frac{\\sqrt{2}}{2}\\)", "root 2 over 2"],
  [
    "\\(\\frac1f = \\frac12 + \\frac1{30} - \\frac{a}\\pi \\sqrt2\\)",
    "1 over f = 1 over 2 + 1 over 30 - a over pi root 2",
  ],
  ["\\(x_1 + y^n\\)", "x sub 1 + y to the power n"],
  ["\\(a \\times b \\div c\\)", "a times b divided by c"],
  ["\\(\\left( \\frac{a}{b} \\right)\\)", "( a over b )"],
  ["\\(\\text{speed} = \\dfrac{d}{t}\\)", "speed = d over t"],
  ["\\(A \\rightarrow B\\)", "A arrow B"],
  ["\\(x^-1\\)", "x^-1"],
  ["\\(\\frac{\\frac{\\frac{\\frac{\\frac{1}{2}}{3}}{4}}{5}}{6}\\)", "frac 1 over 2 over 3 over 4 over 5 6"],
])("%s is read aloud as %s", (md, words) => {
  expect(plain(md)).toBe(words);
});

test.each([
  ["formulas that never end", "\\( "],
  ["roots that never end", "\\(\\sqrt["],
  ["groups that never end", "\\(\\frac{"],
  ["markers", "*a"],
])("a very long text of %s is parsed in linear time", (_case, piece) => {
  expect(growthOf((text) => plain(`${text}\\)`), piece.repeat(10_000))).toBeLessThan(4);
});
