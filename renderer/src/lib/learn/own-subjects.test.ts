import { expect, test } from "vitest";
import { stored } from "../storage/stored.ts";
import { ofOwnSubjects } from "./own-subjects.ts";

test.each([
  ["those of the chosen subjects", { subjects: ["Biology"] }, ["biology"]],
  ["also from an older record", { subjects: { Biology: {} } }, ["biology"]],
  ["all while no subject was ever chosen", {}, ["art", "biology"]],
])("a student sees lessons and notes: %s", (_which, record, shown) => {
  stored.userStats.write(record);
  const entries = ofOwnSubjects([{ subject: "art" }, { subject: "biology" }]);
  expect(entries.map(({ subject }) => subject)).toEqual(shown);
});
