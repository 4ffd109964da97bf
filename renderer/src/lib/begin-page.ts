import { ignoreStrayPresses } from "./keyboard/stray-presses.ts";
import { switchRecordsToCurrentAccount } from "./session/session.ts";
import { archiveStorage } from "./storage/archived-storage.ts";

// Imported first, because other modules read the storage when they are loaded.
archiveStorage();
ignoreStrayPresses();
try {
  switchRecordsToCurrentAccount();
} catch (failure) {
  // The records stay as they are, and the next page retries.
  console.error(failure);
}
