import { TEST_KEY } from "#common/storage-archive.ts";
import { assertWhole } from "../../db/damage.ts";
import { readableRows } from "../../db/readable-rows.ts";
import { Database } from "../../db/sqlite.ts";
import {
  COMPUTER,
  makePresent,
  presentIn,
  readFrom,
  type Student,
  sealOf,
  setUp,
  versionOf,
} from "./archive-tables.ts";

/** The student that the page names, and the archive's version when it was told so. */
export interface PagesStudent extends Student {
  version?: number;
}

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
export function rebuildArchive({ damaged, backup, rebuilt }: Files, page?: PagesStudent) {
  const sources = [
    { version: readFrom(backup, soundVersionOf) ?? -1, present: readFrom(backup, presentIn) },
    { version: page?.version ?? 0, present: page },
    { version: readFrom(damaged, versionOf) ?? 0, present: readFrom(damaged, presentIn) },
  ];
  const version = Math.max(...sources.map(({ version }) => version));
  const isLatest = sources[0]?.version === version;
  // Whoever has seen the latest sign-in knows who is present.
  const present = sources.sort((a, b) => b.version - a.version).find(({ present }) => present)?.present;
  const isPresents = ({ student }: Row) => student === present?.id || student === COMPUTER;
  // A running test may have been handed in since. The present one is in the page.
  const isTest = ({ student, name }: Row) => student === present?.id && name === TEST_KEY;

  const db = new Database(rebuilt);
  try {
    db.exec("PRAGMA journal_mode = MEMORY");
    db.transaction(() => {
      setUp(db);
      addRows(db, backup, (row) => !isTest(row));
      addRows(db, damaged, (row) => (isPresents(row) || !isLatest) && !isTest(row));
      if (present) {
        makePresent(db, present);
        for (const place of ["storage", "bank", "learning"])
          db.prepare("INSERT OR IGNORE INTO incomplete (student, place) VALUES (?, ?)").run(
            present.id,
            place,
          );
      }
      db.exec(`PRAGMA user_version = ${version + 1}`);
    });
  } finally {
    db.close();
  }
}

/**
 * True for a text whose last part is damaged, which SQLite doesn't notice: a list or record without its end. Short texts
 * have no part of their own on the disk.
 */
export const isCutOff = (text: string) =>
  text.length > 1000 && /^[[{]/.test(text) && !"]}".includes(text.at(-1) as string);

function soundVersionOf(db: Database) {
  assertWhole(db);
  for (const { text } of rowsOf(db, "pieces")) if (isCutOff(text ?? "")) return;
  return sealOf(db).version;
}

type Row = Record<string, string | null>;

const COLUMNS = {
  students: ["id", "account"],
  pieces: ["student", "place", "name", "text"],
  revisions: ["student", "place", "revision"],
};

const rowsOf = (db: Database, table: keyof typeof COLUMNS) =>
  readableRows<Row>(db, COLUMNS[table].join(), `FROM ${table} NOT INDEXED WHERE true`);

/** Adds the rows that can be read in another archive. Of two versions, the later row stays. */
function addRows(db: Database, file: string, isWanted: (row: Row) => boolean) {
  readFrom(file, (source) => {
    for (const table of ["students", "pieces", "revisions"] as const) {
      const columns = COLUMNS[table];
      const values = columns.map((column) => `:${column}`);
      const add = db.prepare(`INSERT OR REPLACE INTO ${table} (${columns}) VALUES (${values})`);
      add.setAllowUnknownNamedParameters(true);
      for (const row of rowsOf(source, table)) {
        // A page with an earlier content can be another table's, and has fewer columns then.
        const isComplete = columns.every((column) => row[column] !== null || column === "account");
        if (isComplete && isWanted(row) && !isCutOff(row.text ?? "")) add.run(row);
      }
    }
  });
}
