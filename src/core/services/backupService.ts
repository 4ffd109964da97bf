import { requireBridge } from "~/lib/bridge.ts";

/** Saves an encrypted backup of the question bank where the student chooses. Returns null if no file was written. */
export async function exportBackup(password: string) {
  const { success, filePath = null } = await requireBridge().backup.exportBackup(password, {});
  return success ? filePath : null;
}

export async function importBackup(password: string) {
  const { success, exportedAt, error } = await requireBridge().backup.importBackup(password);
  if (!success) throw new Error(error || "Import failed");
  return { restored: true, exportedAt };
}
