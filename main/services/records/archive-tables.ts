import { existsSync } from "node:fs";
import { unlessDamaged } from "../../db/readable-rows.ts";
import { Database } from "../../db/sqlite.ts";

export interface Student {
  /** Never reused: a student who clears all data and comes back gets a new id. */
  id: string;
  /** Empty until the student has signed in. */
  account: string;
  /** The archive's version when the student was last known to be present. */
  version?: number;
}

/** Stands for a student's id in rows that all students share. */
export const COMPUTER = "computer";

export function setUp(db: Database) {
  db.exec(`
    CREATE TABLE IF NOT EXISTS students (id TEXT PRIMARY KEY, account TEXT UNIQUE);
    CREATE TABLE IF NOT EXISTS pieces (
      student TEXT NOT NULL,
      place TEXT NOT NULL,
      name TEXT NOT NULL,
      text TEXT NOT NULL,
      PRIMARY KEY (student, place, name)
    );
    CREATE TABLE IF NOT EXISTS revisions (
      student TEXT NOT NULL,
      place TEXT NOT NULL,
      revision INTEGER NOT NULL,
      PRIMARY KEY (student, place)
    );
    CREATE TABLE IF NOT EXISTS present (student TEXT NOT NULL);
    -- The places that have to archive everything again, since the archive was rebuilt.
    CREATE TABLE IF NOT EXISTS incomplete (
      student TEXT NOT NULL,
      place TEXT NOT NULL,
      PRIMARY KEY (student, place)
    );
  `);
}

export const presentIn = (db: Database) =>
  db
    .prepare(`
      SELECT id, coalesce(account, '') AS account, user_version AS version
      FROM pragma_user_version, students
      JOIN present ON student = id
    `)
    .get() as Student | undefined;

export function makePresent(db: Database, { id, account }: Student) {
  const known = account || null;
  // Only happens after an old backup was restored.
  db.prepare("DELETE FROM students WHERE account = ? AND id <> ?").run(known, id);
  db.prepare(`
    INSERT INTO students (id, account) VALUES (?, ?)
    ON CONFLICT DO UPDATE SET account = coalesce(account, excluded.account)
  `).run(id, known);
  db.exec("DELETE FROM present");
  db.prepare("INSERT INTO present (student) VALUES (?)").run(id);
  // Records without an account can't be reached again.
  db.prepare("DELETE FROM students WHERE account IS NULL AND id <> ?").run(id);
  for (const table of ["pieces", "incomplete", "revisions"]) {
    // Everybody with records has a revision. Looking for them in the records themselves would read the whole table.
    db.exec(`
      DELETE FROM ${table}
      WHERE student IN (SELECT student FROM revisions WHERE student NOT IN (SELECT id FROM students))
    `);
  }
  return presentIn(db) as Student;
}

/** Rises with each sign-in, and with each other change that needs a new backup. */
export const versionOf = (db: Database) => Number(db.prepare("PRAGMA user_version").get()?.user_version);

/** What an archive has in common with its latest backup. */
export interface Seal {
  /** -1 if nobody is present, as in the backups of trials. */
  version: number;
  students: string;
}

export const NO_SEAL: Seal = { version: -1, students: "" };

export function sealOf(db: Database) {
  const seal = db.prepare(`
    SELECT
      user_version AS version,
      json_group_array(json_array(id, account, id = present.student) ORDER BY id) AS students
    FROM pragma_user_version, present, students
    HAVING count(*) > 0
  `);
  return (seal.get() as Seal | undefined) ?? NO_SEAL;
}

/** Runs `read` on a file that may be missing, damaged or something else: returns undefined then. Throws for a lock. */
export function readFrom<Result>(file: string, read: (db: Database) => Result) {
  if (!existsSync(file)) return;
  // Another program can lock the backup, which is no reason to let a page wait.
  const db = new Database(file, { readOnly: true, timeout: 0 });
  try {
    return unlessDamaged(() =>
      db.prepare("SELECT 1 FROM sqlite_schema WHERE name = 'present'").get() ? read(db) : undefined,
    );
  } finally {
    // Windows can't replace a file that is open.
    db.close();
  }
}
