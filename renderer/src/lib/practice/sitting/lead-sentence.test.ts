import { expect, test } from "vitest";
import { splitLeadSentence } from "./lead-sentence.ts";

const lead = "The pancreas releases insulin after a meal.";
const rest = "Insulin makes the liver take up glucose and store it as glycogen.";

test("the first sentence is separated from the rest", () => {
  expect(splitLeadSentence(` ${lead} ${rest}`)).toEqual({ lead, rest });
});

test.each([
  ["holds a formula", `${lead} ${rest} \\(x\\)`],
  ["begins with a table", `| a | b | ${lead} ${rest}`],
  ["has a short rest", `${lead} That is all.`],
  ["has one sentence", rest],
  [
    "ends its first sentence in an abbreviation",
    `Some organs release hormones, e.g. The pancreas does so after each meal.`,
  ],
  ["has markup in its first sentence", `The pancreas releases <em>insulin</em> after a meal. ${rest}`],
])("an explanation that %s stays whole", (_form, text) => {
  expect(splitLeadSentence(text)).toEqual({ lead: null, rest: text });
});
