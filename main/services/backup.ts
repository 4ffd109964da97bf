import { readFile } from "node:fs/promises";
import { sentenceOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import type { FileResult, RestoreResult } from "#common/records.ts";
import { groups } from "../contract.ts";
import type { QuestionBank } from "../db/connection.ts";
import {
  putBackStudentRows,
  readStudentRows,
  restoreStudentRows,
  type StudentRows,
} from "../db/study/student-backup.ts";
import type { Services } from "../shell/interface.ts";
import { type Application, serve } from "./application.ts";
import { decrypt, encrypt } from "./backup-cipher.ts";
import { whenReady } from "./bank-gate.ts";

const filters = [{ name: "Vazuzevu Backup", extensions: ["vazubackup"] }];

interface BackupPayload extends StudentRows {
  version: number;
  exportedAt: string;
  /** The student's work from the page's storage. Files of the first version lack it. */
  local_state?: unknown;
}

export function registerBackup({ shell }: Application) {
  const { services } = shell;
  let beforeImport: StudentRows | null = null;
  serve(shell, groups.backup.exportBackup, (password, localState) =>
    withBank("The backup could not be saved there. Try another place.", (bank) =>
      exportBackup(bank, services, String(password ?? ""), localState),
    ),
  );
  serve(shell, groups.backup.importBackup, (password) =>
    withBank("This file is no backup of Vazuzevu, or it is damaged.", (bank) =>
      importBackup(bank, services, String(password ?? ""), () => {
        beforeImport = readStudentRows(bank);
      }),
    ),
  );
  serve(shell, groups.backup.undoImport, async () => {
    if (beforeImport) putBackStudentRows(await whenReady(), beforeImport);
    beforeImport = null;
  });
}

async function withBank<Result>(complaint: string, run: (bank: QuestionBank) => Promise<Result>) {
  const bank = await whenReady().catch(() => null);
  if (!bank) return { success: false, error: "DB not initialized" };
  return run(bank).catch((failure) => ({ success: false, error: sentenceOf(failure, complaint) }));
}

async function exportBackup(
  bank: QuestionBank,
  { saveFile }: Services,
  password: string,
  localState: unknown,
): Promise<FileResult> {
  const now = new Date();
  const payload: BackupPayload = {
    version: 2,
    exportedAt: now.toISOString(),
    ...readStudentRows(bank),
    local_state: isRecord(localState) ? localState : {},
  };
  const envelope = await encrypt(JSON.stringify(payload), password);
  const defaultName = `vazuzevu-backup-${now.getTime()}.vazubackup`;
  const filePath = await saveFile({ defaultName, filters, content: JSON.stringify(envelope) });
  return filePath ? { success: true, filePath } : { success: false };
}

async function importBackup(
  bank: QuestionBank,
  { openDialog }: Services,
  password: string,
  beforeChange: () => void,
): Promise<RestoreResult> {
  const filePath = await openDialog({ filters });
  if (!filePath) return { success: false };
  const envelope = JSON.parse(await readFile(filePath, "utf8"));
  const text = await decrypt(envelope, password).catch(() => null);
  if (text === null) {
    return { success: false, error: "Incorrect backup password or corrupted backup file" };
  }
  const payload: BackupPayload = JSON.parse(text);
  beforeChange();
  restoreStudentRows(bank, payload, new Date());
  const localState = isRecord(payload.local_state) ? payload.local_state : null;
  return { success: true, restored: true, exportedAt: payload.exportedAt, localState };
}
