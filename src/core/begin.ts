import { endSessionsBy } from "~/lib/api/session-end.ts";
import { ignoreStrayPresses } from "~/lib/keyboard/stray-presses.ts";
import { currentAccount, isSetupComplete, layOutRecords } from "~/lib/session/session.ts";
import { archiveStorage } from "~/lib/storage/archived-storage.ts";
import { tellThrough } from "~/lib/tell.ts";
import { toast } from "../shared/components/ui/toast.ts";
import { endSession } from "../shared/services/end-session.ts";

// The build puts this before everything else of a page: other modules read the storage as soon as they are there.
archiveStorage();
ignoreStrayPresses();
endSessionsBy((reason, message) => {
  // The server's own words for a token that has run out aren't written for students.
  const isExplained = reason === "session-revoked" || reason === "account-suspended";
  endSession(isExplained ? message : undefined);
});
tellThrough((_tone, message) => toast(message));
try {
  // A session that the server ended leaves the student at their work; signing out and in changes whose it is.
  if (currentAccount() || !isSetupComplete()) layOutRecords();
} catch (failure) {
  // They stay where they are, and the next page tries again.
  console.error(failure);
}
