import { ASIDE, TEST_KEY } from "#common/storage-archive.ts";
import { readableRows } from "../../db/readable-rows.ts";
import { Database } from "../../db/sqlite.ts";
import {
  COMPUTER,
  makePresent,
  presentIn,
  readFrom,
  type Student,
  setUp,
  versionOf,
} from "./archive-tables.ts";
import { isAsWritten } from "./backup-checksum.ts";

interface Files {
  damaged: string;
  backup: string;
  /** Created from the two others. */
  rebuilt: string;
}

/**
 * The present student's records are right in her three places, everybody else's in the backup. So the damaged file only
 * adds the present student's records, in case she loses a place as well.
 *
 * If the backup is damaged or isn't the latest, everything that can be read in both files is joined.
 */
export function rebuildArchive({ damaged, backup, rebuilt }: Files, page?: Student) {
  const copied = readFrom(backup, versionOf) || -1;
  const sources = [
    { version: isAsWritten(backup) ? copied : -1, present: readFrom(backup, presentIn) },
    { version: page?.version ?? 0, present: page },
    { version: readFrom(damaged, versionOf) ?? 0, present: readFrom(damaged, presentIn) },
  ];
  // Also later than a damaged backup's, or the rebuilt archive would count as outdated.
  const version = Math.max(copied, ...sources.map(({ version }) => version));
  const isLatest = sources[0]?.version === version;
  // Whoever has seen the latest sign-in knows who is present.
  const present = sources.sort((a, b) => b.version - a.version).find(({ present }) => present)?.present;

  const db = new Database(rebuilt);
  try {
    db.exec("PRAGMA journal_mode = MEMORY");
    db.transaction(() => {
      setUp(db);
      addRows(db, backup);
      addRows(db, damaged, isLatest ? [present?.id, COMPUTER] : undefined);
      if (present) makePresent(db, present);
      db.exec(`
        -- It may have been handed in since. The present one is in the page.
        DELETE FROM pieces WHERE name = '${TEST_KEY}' AND student IN (SELECT student FROM present);
        INSERT OR IGNORE INTO incomplete (student, place)
        SELECT student, value FROM present, json_each('["storage", "bank", "learning"]');
        PRAGMA user_version = ${version + 1};
      `);
    });
  } finally {
    db.close();
  }
}

/**
 * True for a text whose last part is damaged, which SQLite doesn't notice: a list or record without its end. Short texts
 * have no part of their own on the disk.
 */
export const isCutOff = (name: string, text: string) =>
  text.length > 1000 &&
  /^[[{]/.test(text) &&
  !"]}".includes(text.at(-1) as string) &&
  !name.startsWith(ASIDE);

type Row = Record<string, string | null>;

const COLUMNS = {
  students: ["id", "account"],
  pieces: ["student", "place", "name", "text"],
  revisions: ["student", "place", "revision"],
};

/**
 * Adds the rows that can be read in another archive, or only those of some students. Of two versions, the later row stays.
 */
function addRows(db: Database, file: string, students?: (string | undefined)[]) {
  readFrom(file, (source) => {
    for (const table of ["students", "pieces", "revisions"] as const) {
      const columns = COLUMNS[table];
      const values = columns.map((column) => `:${column}`);
      const add = db.prepare(`INSERT OR REPLACE INTO ${table} (${columns}) VALUES (${values})`);
      add.setAllowUnknownNamedParameters(true);
      for (const row of readableRows<Row>(source, columns.join(), `FROM ${table} NOT INDEXED WHERE true`)) {
        // A page with an earlier content can be another table's, and has fewer columns then.
        const isComplete = columns.every((column) => row[column] !== null || column === "account");
        const isWanted = !students || students.includes(row.student ?? "");
        if (isComplete && isWanted && !isCutOff(row.name ?? "", row.text ?? "")) add.run(row);
      }
    }
  });
}
