import { expect, test } from "vitest";
import { renderPlainTables } from "./plain-tables.ts";

test.each([
  [
    "a table becomes lines",
    "Read: [TABLE]\n| a | b |\n\nc|d[/TABLE] Plot it.",
    "Read: \n• a  ·  b\n• c  ·  d\n Plot it.",
  ],
  ["a formula keeps its bars", "[TABLE]\\(|x| = 2\\) | M1[/TABLE]", "\n• \\(|x| = 2\\)  ·  M1\n"],
  ["an empty one goes", "x[TABLE] \n [/TABLE]y", "xy"],
  ["one without an end stays", "[TABLE] a | b", "[TABLE] a | b"],
])("%s", (_behaviour, text, plain) => {
  expect(renderPlainTables(text)).toBe(plain);
});
