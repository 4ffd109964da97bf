import { randomUUID } from "node:crypto";
import {
  type NamedText,
  type Place,
  type PlaceMark,
  PROFILE_KEY,
  type Receipt,
} from "#common/storage-archive.ts";
import { Damage } from "../../db/damage.ts";
import type { Database } from "../../db/sqlite.ts";
import type { Log } from "../application.ts";
import { openArchiveFile } from "./archive-file.ts";
import { COMPUTER, makePresent, presentIn, type Student, versionOf } from "./archive-tables.ts";
import { isCutOff } from "./rebuild-archive.ts";

export interface Change {
  name: string;
  /** Null if the value was removed. */
  text: string | null;
  /** True for values that all students of the computer share. */
  isComputers?: boolean;
}

export type Archive = ReturnType<typeof openArchive>;

/** The records of all students who use this computer. */
export function openArchive(folder: string, log: Pick<Log, "warn">) {
  /** The present student, whom the page names first. */
  let latest: Student | undefined;
  const file = openArchiveFile(folder, () => latest, log);
  const remember = (student: Student) => {
    latest = student;
    return student;
  };
  return {
    /** Returns the student who is present. A new archive takes over the one that the page names. */
    present(page?: Student | null): Student {
      latest ??= page ?? undefined;
      const known = file.run((db) => {
        const present = presentIn(db);
        const [seen, version] = [page?.version ?? -1, versionOf(db)];
        if (seen > version || (seen === version && page?.id !== present?.id))
          throw new Damage("The page has a later sign-in.");
        return present;
      });
      return remember(known ?? file.runAndBackUp((db) => makePresent(db, page ?? newStudent())));
    },

    /** False if the file is damaged and can't be rebuilt, as on a full disk. */
    isOpen: file.isOpen,

    /** Makes sure that all records can be read and are right. A damaged archive is rebuilt. */
    check: file.check,

    backUp: file.backUp,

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
      file.runAndBackUp((db) => {
        db.prepare("UPDATE OR IGNORE students SET account = ? WHERE account = ?").run(to, from);
      }),

    /** Marks this student as present. */
    enter: (student: Student) =>
      // Backed up at once, because the former student's records are only in the archive now.
      remember(file.runAndBackUp((db) => makePresent(db, student))),

    /** Deletes a student with all records, or the shared values for "computer". */
    forget(student: string) {
      file.check();
      return remember(
        file.runAndBackUp((db) => {
          for (const table of ["pieces", "revisions", "incomplete"]) {
            db.prepare(`DELETE FROM ${table} WHERE student = ?`).run(student);
          }
          db.prepare("DELETE FROM students WHERE id = ?").run(student);
          return presentIn(db) ?? makePresent(db, newStudent());
        }),
      );
    },

    revision: (place: Place, student: string) => file.run((db) => revisionIn(db, place, student)),

    /** True if the place is outdated. The archive is checked first, as its records will replace the place's. */
    isAheadOf(place: Place, { student, revision }: PlaceMark) {
      const isAhead = file.run((db) => revision < revisionIn(db, place, student));
      if (isAhead) file.checkOnce();
      return isAhead;
    },

    /** True if the place has to archive everything again, as the archive was rebuilt. */
    lacksRecords: (place: Place, { student, revision }: PlaceMark) =>
      file.run((db) => revision > revisionIn(db, place, student) || isIncomplete(db, place, student)),

    /**
     * Stores changes for the student in the place's mark. `isComplete` says that they are all that the archive lacks.
     * Those of an outdated place are only added; for its storage, the page does that.
     */
    save(place: Place, mark: PlaceMark, changes: Change[], isComplete: boolean): Receipt {
      const { student, revision } = mark;
      const isBackedUp = changes.length > 0 && file.run(presentIn)?.id !== student;
      const run = isBackedUp ? file.runAndBackUp : file.run;
      return run((db) => {
        // Changes of a deleted student are dropped.
        if (!db.prepare("SELECT 1 FROM students WHERE id = ?").get(student)) return "stored";
        const archived = revisionIn(db, place, student);
        if (revision < archived) {
          if (place !== "storage") addLater(db, place, student, changes);
          return "outdated";
        }
        if (!isComplete && (revision > archived + 1 || isIncomplete(db, place, student))) return "incomplete";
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
        if (isComplete)
          db.prepare("DELETE FROM incomplete WHERE student = ? AND place = ?").run(student, place);
        return "stored";
      });
    },

    /** The content of a place while this student is present, with the shared values. */
    contents: (place: Place, student: string) =>
      file.run((db) => {
        const texts = textsIn(db, place, student);
        if (texts.some(([name, text]) => text === null || isCutOff(name, text)))
          throw new Damage("A record is cut off or another one.");
        return texts;
      }),

    /** The names of the subjects that all students but the present one have chosen; null if a profile is damaged. */
    subjectsOfOthers: () =>
      file.run((db) => {
        const others = `
          name = ? AND place = 'storage'
          AND student IN (SELECT id FROM students EXCEPT SELECT student FROM present)
        `;
        const damaged = db.prepare(`SELECT 1 FROM pieces WHERE ${others} AND NOT json_valid(text)`);
        if (damaged.get(PROFILE_KEY)) return null;
        // Older profiles have an object with the names as its keys.
        const subjects = db.prepare(`
          SELECT DISTINCT iif(typeof(key) = 'text', key, value) AS subject
          FROM pieces, json_each(text, '$.subjects')
          WHERE ${others}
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

const newStudent = (): Student => ({ id: randomUUID(), account: "" });

/** A text is null if the index has led to another record, as SQLite doesn't notice that. */
function textsIn(db: Database, place: Place, student: string) {
  const texts = db.prepare(`
    SELECT listed.name, iif(piece.name = listed.name AND piece.student = listed.student, piece.text, NULL)
    FROM pieces AS listed
    LEFT JOIN pieces AS piece ON piece.rowid = listed.rowid
    WHERE listed.student IN (?, ?) AND listed.place = ?
    ORDER BY listed.rowid
  `);
  texts.setReturnArrays(true);
  return texts.all(student, COMPUTER, place) as unknown as NamedText[];
}

const revisionIn = (db: Database, place: Place, student: string) =>
  Number(
    db.prepare("SELECT revision FROM revisions WHERE student = ? AND place = ?").get(student, place)
      ?.revision ?? 0,
  );

const isIncomplete = (db: Database, place: Place, student: string) =>
  db.prepare("SELECT 1 FROM incomplete WHERE student = ? AND place = ?").get(student, place) !== undefined;
