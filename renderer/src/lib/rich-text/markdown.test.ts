import { expect, test } from "vitest";
import { explanationTablesToHtml } from "./explanation-tables.ts";
import { mdToHtml } from "./markdown.ts";

test.each([
  [
    "headings of three levels, no fourth",
    "# A\n### B\n#### C\n#D",
    "<h1>A</h1><h3>B</h3><p>#### C</p><p>#D</p>",
  ],
  [
    "a list of each kind; the written numbers are dropped",
    "- a\n* b\n3. c\n4. d",
    "<ul><li>a</li><li>b</li></ul><ol><li>c</li><li>d</li></ol>",
  ],
  ["an empty line ends a list", "1. a\n \r\n1. b", "<ol><li>a</li></ol><ol><li>b</li></ol>"],
  [
    "the numbers of a list go on after an empty line or a paragraph",
    "1. a\n\n2. b\n3. c\nd\n4. e",
    '<ol><li>a</li></ol><ol start="2"><li>b</li><li>c</li></ol><p>d</p><ol start="4"><li>e</li></ol>',
  ],
  ["an indented marker is text", " - a\n---", "<p> - a</p><p>---</p>"],
  [
    "inline marks",
    "***a*** **b** *c* `d` _e_",
    "<p><strong><em>a</em></strong> <strong>b</strong> <em>c</em> <code>d</code> _e_</p>",
  ],
  ["times signs", "5 * 4 * 3 = 5*4*3 = (5)*(4)*3, *so*", "<p>5 * 4 * 3 = 5*4*3 = (5)*(4)*3, <em>so</em></p>"],
  ["nothing", null, ""],
])("markdown: %s", (_case, text, html) => {
  expect(mdToHtml(text)).toBe(html);
});

test("markdown characters and line breaks inside a formula have no effect", () => {
  const html = mdToHtml("*so* \\(2*3*4\\)\n\\[\n- x\n\\]");
  expect(html).toMatch(
    /^<p><em>so<\/em> <span class="katex">.*aria-label="2\*3\*4".*<\/p><p>.*aria-label="− x"/s,
  );
  expect(html).not.toContain("katex-error");
});

const table = (body: string, head = "") =>
  `<div class="table"><table>${head}<tbody>${body}</tbody></table></div>`;

test.each([
  [
    "a marked block, inside its line, without its separator line",
    "See [TABLE]\n| a | b |\n|---|---|\n c | \n[/TABLE] above",
    `See ${table("<tr><td>a</td><td>b</td></tr><tr><td>c</td></tr>")} above`,
  ],
  [
    "a pipe table up to the first other line",
    "x\n| h | i |\n| :--- | ---: |\n| a || b |\n\n| c |",
    `x\n${table("<tr><td>a</td><td></td><td>b</td></tr>", "<thead><tr><th>h</th><th>i</th></tr></thead>")}\n\n| c |`,
  ],
  [
    "a bar in a formula parts no cells",
    "[TABLE]\\(|x|\\) | 2[/TABLE]",
    table("<tr><td>\\(|x|\\)</td><td>2</td></tr>"),
  ],
  ["no table with a separator too short", "| a |\n|--|", "| a |\n|--|"],
  ["an empty block goes, when there is a bar elsewhere", "a|b [TABLE]\n\n[/TABLE]", "a|b "],
  ["a text without bars is left alone", "[TABLE]a[/TABLE]", "[TABLE]a[/TABLE]"],
])("tables: %s", (_case, text, html) => {
  expect(explanationTablesToHtml(text)).toBe(html);
});
