import { expect, test, vi } from "vitest";
import { exportBackup, importBackup } from "./backupService.ts";

test("a backup that was not written has no file, and one that was not restored says why", async () => {
  const answers = [{ success: true, filePath: "/a" }, { success: false }];
  const imports = [
    { success: true, exportedAt: "2026" },
    { success: false },
    { success: false, error: "Wrong password" },
  ];
  vi.stubGlobal("vazuzevu", {
    backup: { exportBackup: async () => answers.shift(), importBackup: async () => imports.shift() },
  });
  expect([await exportBackup("p"), await exportBackup("p")]).toEqual(["/a", null]);
  expect(await importBackup("p")).toEqual({ restored: true, exportedAt: "2026" });
  await expect(importBackup("p")).rejects.toThrow("Import failed");
  await expect(importBackup("p")).rejects.toThrow("Wrong password");
});
