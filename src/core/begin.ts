import { endSessionsBy, isExplained } from "~/lib/api/session-end.ts";
import { ignoreStrayPresses } from "~/lib/keyboard/stray-presses.ts";
import { currentAccount, isSetupComplete, switchRecordsToCurrentAccount } from "~/lib/session/session.ts";
import { archiveStorage } from "~/lib/storage/archived-storage.ts";
import { tellThrough } from "~/lib/tell.ts";
import { toast } from "../shared/components/ui/toast.ts";
import { endSession } from "../shared/services/end-session.ts";

// The build imports this module first: other modules read the storage as soon as they are loaded.
archiveStorage();
ignoreStrayPresses();
endSessionsBy((reason, message) => {
  endSession(isExplained(reason) ? message : undefined);
});
tellThrough((_tone, message) => toast(message));
try {
  // If the server ended the session, the student keeps their records. Only signing in or out switches them.
  if (currentAccount() || !isSetupComplete()) switchRecordsToCurrentAccount();
} catch (failure) {
  // The records stay unchanged, and the next page tries again.
  console.error(failure);
}
