import { expect, test } from "vitest";
import { stored } from "../storage/stored.ts";
import { type CircleDraft, keptDraft, postIn } from "./draft.ts";

const draft = (given: Partial<CircleDraft>): CircleDraft => ({
  kind: "question",
  title: " Why? ",
  body: " ",
  hub: "physics",
  options: ["", ""],
  ...given,
});

test.each([
  ["a question without a body", {}, { kind: "question", title: "Why?" }],
  ["a title of two letters between spaces", { title: " ab " }, null],
  ["a place that isn't chosen", { hub: null }, null],
  ["a poll with a single option", { kind: "poll", options: ["Yes", " "] }, null],
  [
    "a poll with an empty option among others, and with what was written before",
    { kind: "poll", options: ["Yes", " ", " No "], body: "I ask for a friend." },
    { kind: "poll", title: "Why?", options: ["Yes", "No"], body: "I ask for a friend." },
  ],
] as const)("%s", (_case, given, sent) => {
  expect(postIn(draft(given as Partial<CircleDraft>))).toEqual(sent && { hub: "physics", ...sent });
});

test("damaged parts of a saved draft are reset, and the rest is kept", () => {
  stored.circleDraft.write({ title: "Kept", options: "none", kind: "song", hub: "biology" } as object);
  const begun = { kind: "question", title: "Kept", body: "", options: ["", ""] };
  expect(keptDraft(null)).toEqual({ ...begun, hub: "biology" });
  expect(keptDraft("physics")).toEqual({ ...begun, hub: "physics" });
});
