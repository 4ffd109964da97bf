import { messageOf } from "#common/failure.ts";
import type { PlaceMark } from "#common/kept-storage.ts";
import type { QuestionBank } from "../../db/connection.ts";
import { studentMark, uncopiedRows } from "../../db/schema.ts";
import {
  allStudentRows,
  exchangeStudentRows,
  uncopiedStudentRows,
  watchStudentRows,
} from "../../db/study/student-rows.ts";
import type { Log } from "../application.ts";
import type { SecondCopy } from "./second-copy.ts";

const SAVE_DELAY_MS = 300;

/** Keeps the second copy in step with the student's rows in the bank, and the rows with who is signed in. */
export function keepBankRecords(bank: QuestionBank, copy: SecondCopy, log: Pick<Log, "warn">) {
  let timer: NodeJS.Timeout | undefined;

  const readMark = (): PlaceMark | null => bank.select().from(studentMark).get() ?? null;

  function writeMark({ student, revision }: PlaceMark) {
    bank.transaction(() => {
      bank.delete(uncopiedRows).run();
      bank.delete(studentMark).run();
      bank.insert(studentMark).values({ student, revision }).run();
    });
  }

  function save(isAll = false) {
    clearTimeout(timer);
    timer = undefined;
    const { student, revision } = readMark() ?? copy.expected("bank");
    const rows = isAll ? [...allStudentRows(bank)] : uncopiedStudentRows(bank);
    if (rows.length === 0) return;
    const next = { student, revision: revision + 1 };
    // The copy first: should a power cut come between, it gives back what it got.
    if (copy.save("bank", next, rows, isAll)) writeMark(next);
    else save(true);
  }

  /** Makes the rows those of the student whose records belong here now. */
  function settle() {
    const mark = readMark();
    const { student } = copy.expected("bank");
    if (mark?.student && mark.student !== student) save();
    const standing = copy.standing("bank", mark);
    if (standing === "behind") {
      bank.transaction(() => {
        exchangeStudentRows(bank, copy.contents("bank"));
        writeMark(copy.expected("bank"));
      });
      return;
    }
    if (mark?.student === "" && student !== "") {
      bank.update(studentMark).set({ student }).run();
    }
    save(standing === "ahead");
  }

  watchStudentRows(bank, () => {
    timer ??= setTimeout(() => {
      try {
        save();
      } catch (failure) {
        // The bank remembers what is to be copied, and the next change or start tries again.
        log.warn("[records] the bank's rows were not copied:", messageOf(failure));
      }
    }, SAVE_DELAY_MS);
  });
  settle();
  return { save, settle };
}
