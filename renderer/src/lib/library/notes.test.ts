import { expect, test } from "vitest";
import { highlightMatches } from "./find-in-note.ts";
import { groupsOf, minutesToRead, neighboursOf } from "./note-list.ts";
import { prepareNote } from "./prepared-note.ts";
import { speechChunks } from "./speech-chunks.ts";

test("a note shows its title once, and each of its headings can be jumped to", () => {
  const { html, headings } = prepareNote(
    "Cell division",
    "# Cell  Division\n## Summary\n### Location\n## Summary\n# ¿?\n<script>alert(1)</script>",
  );
  expect(headings).toEqual([
    { id: "summary", text: "Summary", level: 2 },
    // The sanitizer removes ids that clash with global names.
    { id: "location", text: "Location", level: 3 },
    { id: "summary-2", text: "Summary", level: 2 },
    { id: "section", text: "¿?", level: 1 },
  ]);
  expect(html).toMatch(/^<h2 id="summary">Summary<\/h2><h3 id="location">/);
  expect(html).not.toContain("script");
});

test.each([
  ["in any case, as often as it stands there", "Ion", "<p>ion, <b>Ions</b></p>", 2, "<mark>ion</mark>"],
  ["as it is written", "a+b", "<p>a+b aab</p>", 1, "<mark>a+b</mark> aab"],
  [
    "not in the signs that stand for others",
    "amp",
    "<p>salt &amp; lamp</p>",
    1,
    "salt &amp; l<mark>amp</mark>",
  ],
  ["across such a sign", "p & q", "<p>p &amp; q</p>", 1, "<mark>p &amp; q</mark>"],
  [
    "in formulas as they are seen",
    "km",
    "<math><mtext>km</mtext></math><b>km</b>",
    1,
    "<b><mark>km</mark></b>",
  ],
  ["not in tags", "class", '<p class="class">x</p>', 0, '<p class="class">x</p>'],
  ["not for a single letter", " a ", "<p>a</p>", 0, "<p>a</p>"],
])("words are found %s", (_case, query, html, count, part) => {
  const found = highlightMatches(html, query);
  expect(found.count).toBe(count);
  expect(found.html).toContain(part);
});

test("a note is read aloud without its markup", () => {
  const content = [
    "## Which **ion**?",
    "H<sub>2</sub>O &amp; \\(\\frac{m}{z}\\), if a<b.",
    "<table><tr><th>Salt</th><th>Gas</th></tr><tr><td>NaCl</td><td>\\(Cl_{2}\\)</td></tr></table>",
    "| one | two |",
    "|---|:-:|",
  ].join("\n");
  expect(speechChunks("Salts", content)).toEqual([
    "Salts. Which ion ? H2O & m over z, if a<b. Salt, Gas. NaCl, Cl sub 2. one two",
  ]);
});

test.each([
  ["6 × 10²³ atoms", "6 × 10 to the power 23 atoms"],
  ["6 × 10<sup>23</sup> atoms", "6 × 10 to the power 23 atoms"],
  ["5 m s⁻² or 3 cm<sup>3</sup>", "5 m s to the power −2 or 3 cm cubed"],
  ["Cu²⁺, <sup>14</sup>C and the 21<sup>st</sup>", "Cu 2+ , 14C and the 21st"],
])("%s is read aloud as %s", (written, heard) => {
  expect(speechChunks("", written)).toEqual([`. ${heard}`]);
});

test("whole sentences are spoken together, up to what a voice takes at once", () => {
  const sentence = `${"x".repeat(99)}.`;
  const long = `${"y".repeat(1200)}!`;
  const chunks = speechChunks("Cells", [...Array(10).fill(sentence), long, "End"].join("\n"));
  expect(chunks.map((chunk) => chunk.length)).toEqual([6 + 8 * 101, 2 * 101 - 1, 1201, 3]);
});

const note = (id: string, unitId: string, title: string, preview = "") => ({
  id,
  unitId,
  title,
  type: "notes",
  videoUrl: "",
  length: 0,
  preview,
});

test("notes are grouped by unit, and a search keeps their order", () => {
  const notes = [
    note("a", "", "Cells"),
    note("b", "heredity", "Genes"),
    note("c", "", "Roots", "Cell walls"),
  ];
  const ids = (search: string) => groupsOf(notes, search).map(({ notes }) => notes.map(({ id }) => id));
  expect(ids("")).toEqual([["a", "c"], ["b"]]);
  expect(ids(" CELL ")).toEqual([["a", "c"]]);
  expect(neighboursOf(notes, "b")).toMatchObject({ previous: { id: "a" }, next: { id: "c" } });
  expect(neighboursOf(notes, "hidden")).toEqual({});
  expect([0, 900, 2250].map(minutesToRead)).toEqual([1, 1, 3]);
});
