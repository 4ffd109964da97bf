import { messageOf } from "#common/failure.ts";
import type { StudentProfile } from "#common/records.ts";
import { db } from "../../core/db/db.ts";

/** Fields that aren't named stay. Whoever can't have them kept goes on all the same. */
export async function keepStudentProfile(page: string, fields: Partial<StudentProfile>) {
  try {
    await db.init();
    db.saveStudentProfile(fields);
  } catch (failure) {
    console.warn(`[${page}] Could not persist student_profile:`, messageOf(failure));
  }
}
