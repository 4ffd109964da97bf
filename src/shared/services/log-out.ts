import { clearSession } from "~/lib/session/session.ts";
import { switchRecordsTo } from "~/lib/storage/archived-storage.ts";
import { addressOf } from "../../core/address.ts";

/** Signs out and archives the student's records until they sign in again. The next student starts without any. */
export function logOut(base: string) {
  clearSession();
  try {
    switchRecordsTo("");
  } catch (failure) {
    // The disk may be full, for example. The next page tries again before it shows anything.
    console.error(failure);
  }
  location.assign(addressOf("register", {}, base));
}
