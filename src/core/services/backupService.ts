import { requireBridge } from "~/lib/bridge.ts";

/** Writes an enciphered file where the student says, with what is in the question bank. Null when there is none. */
export async function exportBackup(password: string) {
  const { success, filePath = null } = await requireBridge().backup.exportBackup(password, {});
  return success ? filePath : null;
}

export async function importBackup(password: string) {
  const { success, exportedAt, error } = await requireBridge().backup.importBackup(password);
  if (!success) throw new Error(error || "Import failed");
  return { restored: true, exportedAt };
}
