/*
 * Runs saveBackup against a stubbed desktop bridge and checks the file name, the saved contents
 * and each possible outcome. The four calls build on one another, because the stub hands out its
 * prepared answers in order and then starts to reject.
 */
import { expect, test, vi } from "vitest";
import { saveBackup } from "./local-backup.ts";

test("the student's progress is saved where they choose, with finished readings and without tokens", async () => {
  // One value is JSON and the other plain text, so both ways of reading a stored value are
  // covered. The token has neither prefix that the backup looks for, and toEqual would fail if it
  // appeared.
  localStorage.setItem("library_progress_biology", '["cells"]');
  localStorage.setItem("kwl_biology", "I know cells");
  localStorage.setItem("vazuzevu_token", "secret");
  const answers = [
    { success: true, filePath: "/home/ada/backup.json" },
    { success: true },
    { success: false },
  ];
  const saveFile = vi.fn(async (_file: { data: string; defaultName: string }) => answers.shift());
  vi.stubGlobal("vazuzevu", { saveFile });

  expect(await saveBackup(new Date("2026-10-05T08:00:00.000Z"))).toBe(
    "Backup saved to /home/ada/backup.json",
  );
  const [{ data, defaultName }] = saveFile.mock.calls[0] ?? [{ data: "", defaultName: "" }];
  expect(defaultName).toBe("vazuzevu-backup-2026-10-05.json");
  expect(JSON.parse(data)).toEqual({
    exportedAt: "2026-10-05T08:00:00.000Z",
    vazuzevu_user_stats: {},
    test_history: [],
    last_test_result: null,
    vazuzevu_content_versions: {},
    library_progress_biology: ["cells"],
    kwl_biology: "I know cells",
  });
  expect(await saveBackup()).toBe("Backup saved.");
  expect(await saveBackup()).toBeNull();
  saveFile.mockRejectedValue(new Error("The file could not be saved."));
  await expect(saveBackup()).rejects.toThrow("could not be saved");
});
