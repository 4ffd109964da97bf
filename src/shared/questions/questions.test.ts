import { getByRole, getByText } from "@testing-library/dom";
import { expect, test } from "vitest";
import { richText } from "../../core/rich-text.ts";
import { applySpans } from "./apply-spans.ts";
import { fixMathContent } from "./fix-math.ts";
import { passagePanel } from "./passage-panel.ts";

const span = (start: number, end: number, style: string) => ({ start, end, style });

test.each([
  ["one part", "H2O", [span(1, 2, "sub")], "H<sub>2</sub>O"],
  [
    "parts that overlap",
    "abcdefghij",
    [span(0, 5, "bold"), span(3, 8, "italic")],
    "<strong>abc</strong><strong><em>de</em></strong><em>fgh</em>ij",
  ],
  ["the same style twice", "ab", [span(0, 2, "bold"), span(0, 2, "bold")], "<strong>ab</strong>"],
  ["a text with parts is plain", "<u>a</u>", [span(3, 4, "sup")], "&lt;u&gt;<sup>a</sup>&lt;/u&gt;"],
  ["a part beyond the text is none", "<u>a</u>", [span(3, 9, "bold"), span(0, 1, "blink")], "<u>a</u>"],
  ["notes that couldn't be read", "<u>a</u>", "[]", "<u>a</u>"],
])("spans: %s", (_case, text, spans, html) => {
  expect(applySpans(text, spans)).toBe(html);
});

test.each([
  [
    "a stored formula takes the place of its preview",
    '<span id="MJXp-1">x2</span> \n<script type="math/tex; mode=display">\\frac{1}{2} < x</script>',
    " \n\\[\\frac{1}{2} &lt; x\\]",
  ],
  ["one at the beginning, inside a line", '<script type="math/tex">x^2</script> is', "\\(x^2\\) is"],
  ["a command in a sentence", "\\frac{1}{2} of the class", "\\(\\frac{1}{2}\\) of the class"],
  [
    "powers beside and on commands",
    "3 \\times 10^-3 is \\sin^-1 x",
    "3 \\(\\times\\) \\(10^{-3}\\) is \\(\\sin^{-1}\\) x",
  ],
  ["a formula of molecules", "H_2O", "\\(H_2O\\)"],
  [
    "a Greek letter with an index",
    "angle \\theta_1 and \\theta_12",
    "angle \\(\\theta_1\\) and \\(\\theta_{12}\\)",
  ],
  ["a power of ten", "3 x 10^-3 m", "3 x \\(10^{-3}\\) m"],
  ["an ion's charge", "SO_4^2- in water", "\\(SO_4^{2-}\\) in water"],
  ["a sum is no ion", "x^2+ 3 or x^2-y^2", "\\(x^2+\\) 3 or \\(x^2-y^2\\)"],
  ["a formula between dollar signs", "If $x^2$ is 4, $x > 0$", "If \\(x^2\\) is 4, \\(x &gt; 0\\)"],
  ["cells of a spreadsheet", "=SUM($A1:$A$10) and $F$1", "=SUM($A1:$A$10) and $F$1"],
  ["money and what is written right", "costs $5 and x_2", "costs $5 and x_2"],
  ["a loose sign keeps its sentence", "if a<b then c", "if a&lt;b then c"],
  ["a picture", '<img src="images/a.png">', '<img src="core/data/bundles/images/a.png">'],
])("formulas: %s", (_case, written, html) => {
  expect(fixMathContent(written)).toBe(html);
  expect(fixMathContent(html)).toBe(html);
});

test("a formula without delimiters is typeset, and scripts beside it are removed", () => {
  const shown = richText("p", fixMathContent('10^-3<img src="x" onerror="steal()"><script>steal()</script>'));
  expect(getByRole(shown, "math")).toHaveAccessibleName("10⁻³");
  expect(shown.innerHTML).not.toContain("steal");
});

test("a passage names the question's gap, stays closed, and is hidden if it has no text", () => {
  const { panel, renderQuestionContext } = passagePanel();
  const group = {
    id: "g",
    kind: "cloze",
    instructions: "Fill <b>in</b>.",
    body: "Rain (12) falls.",
    imageUrl: "",
  };
  renderQuestionContext(group, 12);
  expect(panel.querySelector("summary")?.textContent).toBe(
    "Passage — fill the numbered gaps  ·  this question is gap 12",
  );
  expect(getByText(panel, "Fill <b>in</b>.").hidden).toBe(false);
  panel.open = false;
  renderQuestionContext({ ...group, kind: "diagram" });
  expect(panel.querySelector("summary")?.textContent).toBe("Refer to the figure");
  expect(panel.open).toBe(false);
  renderQuestionContext({ ...group, body: "" });
  expect(panel.hidden).toBe(true);
});
