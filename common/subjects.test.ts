import { expect, test } from "vitest";
import { toSlug } from "./slugs.ts";
import { SUBJECTS } from "./subjects.ts";

test("a subject is found by its name as well as by its slug", () => {
  const found = SUBJECTS.map(({ name, slug }) => [toSlug(name), toSlug(slug)]);
  expect(found).toEqual(SUBJECTS.map(({ slug }) => [slug, slug]));
});
