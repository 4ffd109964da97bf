import { expect, test } from "vitest";
import { topicLabel } from "./topic-label.ts";

test.each([
  ["Algebra", "Indices", "Algebra → Indices"],
  ["Algebra", "Quadratic equations", "Quadratic equations"],
  ["Waves", "waves ", "waves"],
  ["", " Indices", "Indices"],
  ["Algebra", "", "Algebra"],
])("in the part “%s” the topic “%s” is called “%s”", (part, topic, label) => {
  expect(topicLabel(topic, part)).toBe(label);
});
