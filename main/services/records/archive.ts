import { randomUUID } from "node:crypto";
import {
  type NamedText,
  type Place,
  type PlaceMark,
  PROFILE_KEY,
  type Receipt,
  TEST_KEY,
} from "#common/storage-archive.ts";
import { assertWhole } from "../../db/damage.ts";
import type { Database } from "../../db/sqlite.ts";
import type { Log } from "../application.ts";
import { isCutOff, openSafeFile } from "./safe-file.ts";

export interface Student {
  /** Never reused: a student who clears all data and comes back gets a new id. */
  id: string;
  /** Empty until the student has signed in. */
  account: string;
}

export interface Change {
  name: string;
  /** Null if the value was removed. */
  text: string | null;
  /** True for values that all students of the computer share. */
  isComputers?: boolean;
}

/** Stands for a student's id in rows that all students share. */
const COMPUTER = "computer";

export type Archive = ReturnType<typeof openArchive>;

/** The records of all students who use this computer. */
export function openArchive(folder: string, log: Pick<Log, "warn">) {
  /** The present student, for a backup that is restored while the application runs. */
  let latest: Student | undefined;
  const prepare = (db: Database) => {
    setUp(db);
    if (latest && !presentIn(db)) makePresent(db, latest);
  };
  const file = openSafeFile(
    folder,
    "records",
    { setUp: prepare, trimBackup: TRIM_BACKUP, markRebuilt: MARK_REBUILT },
    log,
  );
  const remember = (student: Student) => {
    latest = student;
    return student;
  };
  return {
    /** Returns the student who is present. A new archive takes over the one that the page names. */
    present: (found?: Student | null): Student =>
      remember(file.run((db) => presentIn(db) ?? makePresent(db, found ?? newStudent()))),

    /** Makes sure that everything can be read. A damaged archive is rebuilt. */
    check: () => file.run(readAll),

    /** Returns the student of an account. A new account gets the records of the present student if that one never signed in. */
    studentOf: (account: string): Student =>
      file.run((db) => {
        const known = db.prepare("SELECT id FROM students WHERE account = ?").get(account);
        const present = presentIn(db);
        if (known) return { id: String(known.id), account };
        return { id: (present?.account === "" ? present : newStudent()).id, account };
      }),

    /** Gives an account's records to another account, unless that one has records already. */
    handOver: (from: string, to: string) =>
      file.run((db) => {
        db.prepare("UPDATE OR IGNORE students SET account = ? WHERE account = ?").run(to, from);
      }),

    /** Marks this student as present. */
    enter: (student: Student) =>
      // Backed up at once, because the former student's records are only in the archive now.
      remember(file.runAndBackUp((db) => makePresent(db, student))),

    /** Deletes a student with all records, or the shared values for "computer". */
    forget: (student: string) =>
      remember(
        file.runAndBackUp((db) => {
          readAll(db);
          for (const table of ["pieces", "revisions"]) {
            db.prepare(`DELETE FROM ${table} WHERE student = ?`).run(student);
          }
          db.prepare("DELETE FROM students WHERE id = ?").run(student);
          return presentIn(db) ?? makePresent(db, newStudent());
        }),
      ),

    revision: (place: Place, student: string) => file.run((db) => revisionIn(db, place, student)),

    /**
     * True if the place is outdated. Reads the records that will replace it first, as a rebuilt archive may lack some. Pages
     * wait for this before they are shown, so the rest is only read at the next sign-in.
     */
    isAheadOf: (place: Place, { student, revision }: PlaceMark) =>
      file.run((db) => {
        if (revision >= revisionIn(db, place, student)) return false;
        if (textsIn(db, place, student).some(([, text]) => isCutOff(text))) readAll(db);
        return true;
      }),

    /**
     * Stores changes for the student in the place's mark. `isComplete` says that they are all that the archive lacks.
     * Those of an outdated place are only added; for its storage, the page does that.
     */
    save: (place: Place, mark: PlaceMark, changes: Change[], isComplete: boolean): Receipt =>
      file.run((db) => {
        const { student, revision } = mark;
        // Changes of a deleted student are dropped.
        if (!db.prepare("SELECT 1 FROM students WHERE id = ?").get(student)) return "stored";
        const archived = revisionIn(db, place, student);
        if (revision < archived) {
          if (place !== "storage") addLater(db, place, student, changes);
          return "outdated";
        }
        if (!isComplete && revision > archived + 1) return "incomplete";
        const put = db.prepare(`
          ${PUT_PIECE}
          ON CONFLICT DO UPDATE SET text = excluded.text WHERE text <> excluded.text
        `);
        const remove = db.prepare("DELETE FROM pieces WHERE student = ? AND place = ? AND name = ?");
        for (const { name, text, isComputers } of changes) {
          const [owner, other] = isComputers ? [COMPUTER, student] : [student, COMPUTER];
          if (text === null) remove.run(owner, place, name);
          else put.run(owner, place, name, text);
          // Only values of the storage can change their owner.
          if (isComputers !== undefined) remove.run(other, place, name);
        }
        db.prepare("INSERT OR REPLACE INTO revisions (student, place, revision) VALUES (?, ?, ?)").run(
          student,
          place,
          revision,
        );
        return "stored";
      }),

    backUp: () => file.runAndBackUp(() => {}),

    /** The content of a place while this student is present, with the shared values. */
    contents: (place: Place, student: string) => file.run((db) => textsIn(db, place, student)),

    /** The names of the subjects that all students but the present one have chosen. */
    subjectsOfOthers: () =>
      file.run((db) => {
        // Older profiles have an object with the names as its keys.
        const subjects = db.prepare(`
          SELECT DISTINCT iif(typeof(key) = 'text', key, value) AS subject
          FROM pieces, json_each(iif(json_valid(text), text, NULL), '$.subjects')
          WHERE name = ? AND place = 'storage'
            AND student IN (SELECT id FROM students EXCEPT SELECT student FROM present)
        `);
        return subjects.all(PROFILE_KEY).map(({ subject }) => String(subject));
      }),

    names: (place: Place, student: string) =>
      file.run((db) => {
        const names = db.prepare("SELECT name FROM pieces WHERE student IN (?, ?) AND place = ?");
        return names.all(student, COMPUTER, place).map(({ name }) => String(name));
      }),
  };
}

/**
 * When the backup is restored, the present student may have handed in a running test, and another one may be present. The
 * page has both. It archives everything again, as its revision is higher.
 */
const TRIM_BACKUP = `
  DELETE FROM pieces WHERE name = '${TEST_KEY}' AND student IN (SELECT student FROM present);
  UPDATE revisions SET revision = revision - 1 WHERE place = 'storage' AND student IN (SELECT student FROM present);
  DELETE FROM present;
`;

/**
 * A rebuilt archive may lack any of the present student's records. With this revision, each place archives everything
 * again, even one that a power cut has left slightly outdated. An outdated learning store does so with its own revision,
 * too, but then later versions in the archive stay.
 */
const MARK_REBUILT = "UPDATE revisions SET revision = 1 WHERE place <> 'learning'";

// All statements name their columns, as later versions may have added some.
const PUT_PIECE = "INSERT INTO pieces (student, place, name, text) VALUES (?, ?, ?, ?)";

/** Adds new records and later versions: a lesson's progress has the time `updatedAt`, a flashcard's `last_reviewed`. */
function addLater(db: Database, place: Place, student: string, changes: Change[]) {
  const timeOf = (text: string) => `coalesce(${text} ->> 'updatedAt', ${text} ->> 'last_reviewed')`;
  const add = db.prepare(`
    ${PUT_PIECE}
    ON CONFLICT DO UPDATE SET text = excluded.text WHERE ${timeOf("excluded.text")} > ${timeOf("text")}
  `);
  for (const { name, text } of changes) if (text !== null) add.run(student, place, name, text);
}

/** Throws if anything is damaged. */
function readAll(db: Database) {
  // Loads the file in its own order. The check goes backwards, which takes a hard disk far longer.
  db.prepare("SELECT count(*) FROM pieces NOT INDEXED").get();
  assertWhole(db);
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
  for (const table of ["pieces", "revisions"]) {
    // Everybody with records has a revision. Looking for them in the records themselves would read the whole table.
    db.exec(`
      DELETE FROM ${table}
      WHERE student IN (SELECT student FROM revisions WHERE student NOT IN (SELECT id FROM students))
    `);
  }
  return presentIn(db) as Student;
}

function textsIn(db: Database, place: Place, student: string) {
  const texts = db.prepare(`
    SELECT name, text
    FROM pieces
    WHERE student IN (?, ?) AND place = ?
    ORDER BY rowid
  `);
  texts.setReturnArrays(true);
  return texts.all(student, COMPUTER, place) as unknown as NamedText[];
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
  `);
}
