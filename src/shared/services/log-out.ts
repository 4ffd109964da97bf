import { clearSession } from "~/lib/session/session.ts";
import { takeUpRecordsOf } from "~/lib/storage/archived-storage.ts";
import { addressOf } from "../../core/address.ts";

/** The student's work goes to rest and comes back with them; the next one finds a computer that is as new. */
export function logOut(base: string) {
  clearSession();
  try {
    takeUpRecordsOf("");
  } catch (failure) {
    // As on a full disk. The next page tries again before it shows anything.
    console.error(failure);
  }
  location.assign(addressOf("register", {}, base));
}
