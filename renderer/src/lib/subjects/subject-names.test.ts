import { expect, test } from "vitest";
import { stored } from "../storage/stored.ts";
import { subjectAccent, subjectName, subjectSlugOf } from "./subject-names.ts";

test("a subject's name and colour are found for any of its names, even without the catalog", () => {
  const physical = {
    slug: "phe",
    name: "Physical and Health Education",
    aliases: ["sport"],
    color: "#f97316",
  };
  stored.subjectCatalog.write({ subjects: [physical] });
  expect(["phe", "film-studies", "Film Studies", ""].map(subjectName)).toEqual([
    "Physical and Health Education",
    "Film Studies",
    "Film Studies",
    "",
  ]);
  expect(["sport", "phe", "film-studies"].map(subjectAccent)).toEqual(["#f97316", "#f97316", undefined]);
  expect(subjectSlugOf("Sport")).toBe("phe");
  // Not in the catalog, but known by other names.
  expect(["Use of English", " Fine Arts"].map((name) => subjectSlugOf(name))).toEqual([
    "english-language",
    "art",
  ]);
});
