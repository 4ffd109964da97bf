import { neverRenew } from "~/lib/api/may-renew.ts";
import { keepSecondCopy } from "~/lib/second-copy.ts";
import { currentAccount, isSetupComplete, layOutRecords } from "~/lib/session.ts";
import { ignoreStrayPresses } from "~/lib/stray-presses.ts";

// The build puts this before everything else of a page: other modules read the storage as soon as they are there.
keepSecondCopy();
ignoreStrayPresses();
neverRenew();
try {
  // A session that the server ended leaves the student at their work; signing out and in changes whose it is.
  if (currentAccount() || !isSetupComplete()) layOutRecords();
} catch (failure) {
  // They stay where they are, and the next page tries again.
  console.error(failure);
}
