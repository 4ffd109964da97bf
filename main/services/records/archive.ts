import { randomUUID } from "node:crypto";
import type { NamedText, Place, PlaceMark } from "#common/kept-storage.ts";
import type { Database } from "../../db/sqlite.ts";
import type { Log } from "../application.ts";
import { openSafeFile } from "./safe-file.ts";

export interface Student {
  /** Theirs alone, for good: who clears everything and comes back is another student here. */
  id: string;
  /** Empty as long as they have never signed in. */
  account: string;
}

export interface Change {
  name: string;
  /** Null when it has gone. */
  text: string | null;
  /** It stays whoever signs in. */
  isComputers?: boolean;
}

/** In the place of a student's id. */
const COMPUTER = "computer";

export type Archive = ReturnType<typeof openArchive>;

/** Every student's records, for all who use this computer. */
export function openArchive(folder: string, log: Pick<Log, "warn">) {
  // Once a backup has to do, it is older than what the page says of who is present.
  const file = openSafeFile(folder, "records", { setUp, trimBackup: "DELETE FROM present" }, log);
  return {
    /** Whose records belong in the places. A new archive takes the page's word for it. */
    present: (found?: Student | null): Student =>
      file.run((db) => presentIn(db) ?? makePresent(db, found ?? newStudent())),

    /** Who signs in for the first time goes on with what was done here before anybody had signed in. */
    studentOf: (account: string): Student =>
      file.run((db) => {
        const known = db.prepare("SELECT id FROM students WHERE account = ?").get(account);
        const present = presentIn(db);
        if (known) return { id: String(known.id), account };
        return { id: (present?.account === "" ? present : newStudent()).id, account };
      }),

    /** From now on the places hold this student's records. */
    enter: (student: Student) =>
      // Those of the one before lie nowhere else any more.
      file.runAndBackUp((db) => makePresent(db, student)),

    /** Forgets a student for good, or what is the "computer"'s. */
    forget: (student: string) =>
      file.runAndBackUp((db) => {
        for (const table of ["pieces", "revisions"]) {
          db.prepare(`DELETE FROM ${table} WHERE student = ?`).run(student);
        }
        db.prepare("DELETE FROM students WHERE id = ?").run(student);
        return presentIn(db) ?? makePresent(db, newStudent());
      }),

    revision: (place: Place, student: string) => file.run((db) => revisionIn(db, place, student)),

    /**
     * Files changes under the student whom the place names. False when earlier changes never came, unless these
     * are known to be all that was missing.
     */
    save: (place: Place, mark: PlaceMark, changes: Iterable<Change>, isComplete: boolean) =>
      file.run((db) => {
        const { student, revision } = mark;
        // What is still said of somebody who was forgotten comes too late.
        if (!db.prepare("SELECT 1 FROM students WHERE id = ?").get(student)) return true;
        if (!isComplete && revision > revisionIn(db, place, student) + 1) return false;
        const put = db.prepare(`
          INSERT INTO pieces VALUES (?, ?, ?, ?)
          ON CONFLICT DO UPDATE SET text = excluded.text WHERE text <> excluded.text
        `);
        const remove = db.prepare("DELETE FROM pieces WHERE student = ? AND place = ? AND name = ?");
        for (const { name, text, isComputers } of changes) {
          const [owner, other] = isComputers ? [COMPUTER, student] : [student, COMPUTER];
          if (text === null) remove.run(owner, place, name);
          else put.run(owner, place, name, text);
          remove.run(other, place, name);
        }
        db.prepare("INSERT OR REPLACE INTO revisions VALUES (?, ?, ?)").run(student, place, revision);
        return true;
      }),

    /** What belongs in a place while this student is present, the computer's own values included. */
    contents: (place: Place, student: string) =>
      file.run((db) => {
        const texts = db.prepare(`
          SELECT name, text
          FROM pieces
          WHERE student IN (?, ?) AND place = ?
          ORDER BY rowid
        `);
        texts.setReturnArrays(true);
        return texts.all(student, COMPUTER, place) as unknown as NamedText[];
      }),

    names: (place: Place, student: string) =>
      file.run((db) => {
        const names = db.prepare("SELECT name FROM pieces WHERE student IN (?, ?) AND place = ?");
        return names.all(student, COMPUTER, place).map(({ name }) => String(name));
      }),
  };
}

const newStudent = (): Student => ({ id: randomUUID(), account: "" });

const presentIn = (db: Database) =>
  db
    .prepare(`
      SELECT id, coalesce(account, '') AS account
      FROM students
      JOIN present ON student = id
    `)
    .get() as Student | undefined;

function makePresent(db: Database, { id, account }: Student) {
  const known = account || null;
  // Only an old backup can still have this account under another id.
  db.prepare("DELETE FROM students WHERE account = ? AND id <> ?").run(known, id);
  db.prepare(`
    INSERT INTO students VALUES (?, ?)
    ON CONFLICT DO UPDATE SET account = coalesce(account, excluded.account)
  `).run(id, known);
  db.exec("DELETE FROM present");
  db.prepare("INSERT INTO present VALUES (?)").run(id);
  // Without an account nobody can come back to their records.
  db.prepare("DELETE FROM students WHERE account IS NULL AND id <> ?").run(id);
  for (const table of ["pieces", "revisions"]) {
    db.prepare(`
      DELETE FROM ${table}
      WHERE student <> ? AND student NOT IN (SELECT id FROM students)
    `).run(COMPUTER);
  }
  return presentIn(db) as Student;
}

const revisionIn = (db: Database, place: Place, student: string) =>
  Number(
    db.prepare("SELECT revision FROM revisions WHERE student = ? AND place = ?").get(student, place)
      ?.revision ?? 0,
  );

function setUp(db: Database) {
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

    -- Version 1.0 knew students by their account alone: there it is their id, too.
    INSERT OR IGNORE INTO students
    SELECT student, nullif(student, '') FROM revisions
    UNION
    SELECT student, nullif(student, '') FROM present;
  `);
}
