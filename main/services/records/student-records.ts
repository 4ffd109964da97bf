import { messageOf } from "#common/failure.ts";
import {
  type PlaceMark,
  type StorageChanges,
  type StorageContent,
  type StorageMark,
  SUBJECTS_KEY,
} from "#common/kept-storage.ts";
import { groups } from "../../contract.ts";
import type { QuestionBank } from "../../db/connection.ts";
import { type Application, serve } from "../application.ts";
import { keepBankRecords } from "./bank-records.ts";
import { type Change, openSecondCopy, type SecondCopy } from "./second-copy.ts";

/**
 * Keeps each student's records a second time, and lays those of the student who is signed in where the
 * application works with them. The question bank joins in once it is open.
 */
export function registerStudentRecords(
  { shell, userData, log }: Application,
  setTestOwner: (student: string) => void,
) {
  let opened: SecondCopy | null = null;
  let bankRecords: ReturnType<typeof keepBankRecords> | null = null;
  let arrived: string[] = [];

  /** On a full disk it may not open, and later it does. */
  function copy() {
    opened ??= openSecondCopy(userData, log);
    return opened;
  }
  attempt("no second copy yet:", copy);

  function save(changes: StorageChanges, text: string) {
    const { student, revision, isAll } = changes;
    return copy().save("storage", { student, revision }, changesIn(changes, text), isAll);
  }

  serve(shell, groups.records.begin, (given, keys) => {
    arrived = [];
    const mark = given as StorageMark | null;
    const standing = copy().standing("storage", mark);
    const { student } = copy().expected("storage");
    setTestOwner(student);
    if (standing === "behind") return content();
    if (!mark || standing === "ahead") {
      return { mark: { student, revision: mark?.revision ?? 0, unsaved: true } };
    }
    return (
      repaired(mark, keys as string[]) ?? (mark.student === student ? null : { mark: { ...mark, student } })
    );
  });
  serve(shell, groups.records.part, (text) => void arrived.push(String(text)));
  serve(shell, groups.records.save, (changes) => {
    const text = arrived.join("");
    arrived = [];
    return save(changes as StorageChanges, text);
  });
  serve(shell, groups.records.enter, (account, changes, text) => {
    arrived = [];
    if (!save(changes as StorageChanges, String(text))) return null;
    bankRecords?.save();
    const isExchanged = copy().enter(String(account));
    settle();
    return content(isExchanged);
  });
  serve(shell, groups.records.learning, (given) => {
    const [found, mark] = [given as PlaceMark | null, copy().expected("learning")];
    const isInStep = found?.student === mark.student && found.revision === mark.revision;
    return { mark, pieces: isInStep ? null : copy().contents("learning") };
  });
  serve(shell, groups.records.saveLearning, (given, pieces) => {
    const mark = given as PlaceMark;
    const changes = (pieces as [string, string][]).map(([name, text]) => ({ name, text }));
    return copy().knows(mark.student) && copy().save("learning", mark, changes, false);
  });
  serve(shell, groups.records.forget, (whose) => {
    copy().forget(whose === "computer" ? "computer" : "student");
    settle();
    return content();
  });

  function settle() {
    setTestOwner(copy().expected("storage").student);
    bankRecords?.settle();
  }

  /** Damage may take away most of a storage and leave its mark: the latest changes stand in a file of their own. */
  function repaired(mark: StorageMark, keys: string[]): StorageContent | null {
    if (mark.unsaved === true) return null;
    const changed = new Set(mark.unsaved);
    const present = new Set(keys);
    if (
      copy()
        .names("storage")
        .every((name) => present.has(name) || changed.has(name))
    )
      return null;
    const newer = mark.unsaved.filter((key) => present.has(key));
    const { values } = content();
    return {
      mark: { ...copy().expected("storage"), unsaved: newer },
      values: values?.filter(([key]) => !newer.includes(key)),
      newer,
    };
  }

  const content = (isExchanged = true): StorageContent => ({
    mark: { ...copy().expected("storage"), unsaved: [] },
    // Short ones first: should the storage be too small, it is for the longest.
    ...(isExchanged && {
      values: copy()
        .contents("storage")
        .sort(([, a], [, b]) => a.length - b.length),
    }),
  });

  function attempt(complaint: string, run: () => void) {
    try {
      run();
    } catch (failure) {
      log.warn("[records]", complaint, messageOf(failure));
    }
  }

  return {
    /** The bank's rows are copied and exchanged from now on. */
    takeBank: (bank: QuestionBank) =>
      attempt("the bank's rows are not copied:", () => {
        bankRecords = keepBankRecords(bank, copy(), log);
      }),
    /** Copies what can still be read of a damaged bank. */
    leaveBank() {
      attempt("the bank's latest rows are lost:", () => bankRecords?.save());
      bankRecords = null;
    },
    /** The slugs of the subjects that are installed, as far as pages have noted them. */
    subjects() {
      let slugs: string[] = [];
      attempt("the subjects are not known:", () => {
        const [, noted = "{}"] =
          copy()
            .contents("storage")
            .find(([key]) => key === SUBJECTS_KEY) ?? [];
        slugs = Object.keys(JSON.parse(noted));
      });
      return slugs;
    },
  };
}

function* changesIn({ keys }: StorageChanges, text: string): Generator<Change> {
  let at = 0;
  for (const [owner, name, length] of keys) {
    const value = length === null ? null : text.slice(at, at + length);
    yield { name, text: value, isComputers: owner === "computer" };
    at += length ?? 0;
  }
  // A page that has gone may have sent a part of its own: then nothing is taken, and the page tries again.
  if (at !== text.length) throw new Error("The changes don't match their text.");
}
