import { mkdirSync, readdirSync, utimesSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { emptyFolder } from "../../../tests/empty-folder.ts";
import type { RunSettings } from "../run-settings.ts";
import { removeOldVersions } from "./old-versions.ts";

test("old unpacked versions are deleted, but not the running one or one that is being unpacked", async () => {
  const cache = emptyFolder();
  const now = Date.now() / 1000;
  const yesterday = now - 86_400;
  for (const name of ["running", "old", "next.part"]) mkdirSync(join(cache, name));
  writeFileSync(join(cache, "lock"), "");
  for (const name of ["running", "old", "lock"]) utimesSync(join(cache, name), yesterday, yesterday);
  utimesSync(join(cache, "next.part"), now, now);

  // With a trailing slash, as the application derives it from its script's address.
  const folder = `${join(cache, "running")}/`;
  await removeOldVersions({ folder } as RunSettings);
  expect(readdirSync(cache)).toContain("old");
  await removeOldVersions({ folder, appImage: "/home/ada/Vazuzevu.AppImage" } as RunSettings);
  expect(readdirSync(cache).sort()).toEqual(["lock", "next.part", "running"]);
});
