import { expect, test } from "vitest";
import { growthOf } from "#tests/growth.ts";
import { renderMarkdown } from "./reply-html.ts";
import { speakableText } from "./speakable-text.ts";

function pageOf(reply: string) {
  const page = document.createElement("div");
  page.innerHTML = renderMarkdown(reply);
  return page;
}

/** Returns the rendered reply, with "∎" instead of each formula. */
function shown(reply: string) {
  const page = pageOf(reply);
  const formulas = [...page.querySelectorAll('[role="math"]')].map((math) => {
    (math.closest(".katex-display") ?? math.closest(".katex"))?.replaceWith("∎");
    return math.getAttribute("aria-label");
  });
  return { formulas, html: page.innerHTML };
}

test.each([
  ["lines stay lines of one paragraph", "One\nTwo\n\nThree", "<p>One<br>Two</p><p>Three</p>"],
  ["headings of three levels, no fourth", "# A\n### B\n#### C", "<h1>A</h1><h3>B</h3><p>#### C</p>"],
  [
    "lists begin and end with their lines",
    "Do:\n- *one*\n* **two**\n1. `three`\nDone",
    "<p>Do:</p><ul><li><em>one</em></li><li><strong>two</strong></li></ul><ol><li><code>three</code></li></ol><p>Done</p>",
  ],
  [
    "steps count on after what stands between them",
    "1. Divide\n- by two\n2. Add\n\n3. Check\n4. Write",
    '<ol><li>Divide</li></ol><ul><li>by two</li></ul><ol start="2"><li>Add</li></ol><ol start="3"><li>Check</li><li>Write</li></ol>',
  ],
  [
    "a table needs its rule",
    "| A | B |\n|:--|--:|\n| 1 | 2 |",
    '<div class="table"><table><thead><tr><th>A</th><th>B</th></tr></thead><tbody><tr><td>1</td><td>2</td></tr></tbody></table></div>',
  ],
  [
    "lines between bars are no table, and stay",
    "So\n|AB| = |CD|\nand",
    "<p>So</p><p>|AB| = |CD|</p><p>and</p>",
  ],
  [
    "code keeps its lines",
    "```\nLET S = 0\n\n- S < 5\n```",
    "<pre><code>LET S = 0\n\n- S &lt; 5</code></pre>",
  ],
  [
    "stars between numbers are times signs",
    "5 * 4 * 3 = 5*4*3 = 2*(7+3)*3, *not* 12",
    "<p>5 * 4 * 3 = 5*4*3 = 2*(7+3)*3, <em>not</em> 12</p>",
  ],
  ["nothing but signs", "**", "<p>**</p>"],
])("%s", (_case, reply, html) => {
  expect(shown(reply).html.replaceAll("<p></p>", "")).toBe(html);
});

test("markdown characters inside a formula have no effect", () => {
  const { formulas, html } = shown(
    "\\(a<b * c * d\\) and\n\\[\nx | y\n\\]\n| \\(|z|\\) | **\\(w\\)** |\n|-|-|",
  );
  expect(formulas).toEqual(["a<b * c * d", "x | y", "|z|", "w"]);
  expect(html).toBe(
    '<p>∎ and<br>∎</p><div class="table"><table><thead><tr><th>∎</th><th><strong>∎</strong></th></tr></thead><tbody></tbody></table></div>',
  );
});

test.each([
  ["$x^2$ is the $n$th, $3x + 2 = 8$, $5$ and $2\\text{ cm}$", ["x²", "n", "3x + 2 = 8", "5", "2 cm"]],
  ["It costs $5 and $10, US$5 or US$6, $5 or 10$, between $5 and$6.", []],
  ["=SUM($A1:$A$10), =SUM($A:$A) and =B2*$F$1", []],
  ["It costs $5 ($x$ each)", ["x"]],
  ["`$a$` and ```$b$```, A$ = B$ and \\$3 or $4", []],
  ["$$c$$ d $$e$$", ["c", "e"]],
])("dollar signs around a formula, and those of money: %s", (reply, formulas) => {
  expect(shown(reply).formulas).toEqual(formulas);
});

const SCRIPT = '<img src=x onerror="alert(1)"><script>alert(1)</script>';
const LINKS = [
  "javascript:alert(1)",
  "data:text/html,x",
  "vbscript:x",
  "file:///etc/passwd",
  "https://example.com",
];

test.each([
  ["a paragraph", SCRIPT],
  ["a heading", `# ${SCRIPT}`],
  ["items", `- ${SCRIPT}\n1. ${SCRIPT}`],
  ["a table", `| ${SCRIPT} |\n|---|\n| ${SCRIPT} |`],
  ["emphasis", `**${SCRIPT}** *${SCRIPT}*`],
  ["code", `\`${SCRIPT}\`\n\`\`\`${SCRIPT}\`\`\``],
  ["a formula", `\\(${SCRIPT}\\) \\[\\text{${SCRIPT}}\\]`],
  ["a place that only typeset formulas have", `\\(x\\) <b title="\uE0000\uE001">${SCRIPT}`],
  ["links", LINKS.map((link) => `[here](${link}) <a href="${link}">here</a> <${link}>`).join("\n")],
  ["links in formulas", LINKS.map((link) => `\\(\\href{${link}}{x} \\url{${link}}\\)`).join("\n")],
  [
    "pictures",
    "![photo](https://example.com/seen.png) \\(\\includegraphics{https://example.com/seen.png}\\)",
  ],
])("HTML and links in %s are shown as text", (_place, reply) => {
  const page = pageOf(reply);
  expect(page.querySelector("script, img, a, iframe, [onerror], [href], [src], [title]")).toBeNull();
  expect(page).toHaveTextContent(/alert|example|href/);
});

test.each([
  ["a formula that never ends", "\\[ x + "],
  ["emphasis that never ends", "a* b** `c"],
  ["rows of a table", "| a | b\n"],
  ["blanks", " \t"],
  ["words", "Osmosis is water on the move. "],
])("a long reply of %s is parsed in linear time", (_case, piece) => {
  const reply = `Hello ${piece.repeat(30_000 / piece.length)}`;
  expect(growthOf(renderMarkdown, reply)).toBeLessThan(4);
  expect(growthOf(speakableText, reply)).toBeLessThan(4);
});

test("a reply is read aloud without markup, and its formulas as words", () => {
  expect(speakableText("*So* 5 * 4 * 3")).toBe("So 5 * 4 * 3");
  expect(speakableText("## Why\n| **A** | *b* |\n```\ncode\n```\n`c` is \\(\\frac{1}{2}\\)")).toBe(
    "Why A b c is 1 over 2",
  );
});
