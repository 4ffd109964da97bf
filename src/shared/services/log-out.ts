import { stored } from "~/lib/stored.ts";
import { addressOf } from "../../core/address.ts";

/** Leaves a computer that is as new, but for the results that wait to be sent: each says whose it is. */
export function logOut(base: string) {
  const waiting = stored.olderAttemptOutbox.read();
  localStorage.clear();
  if (waiting.length > 0) stored.olderAttemptOutbox.keep(waiting);
  location.assign(addressOf("register", {}, base));
}
