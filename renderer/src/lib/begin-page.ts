import { ignoreStrayPresses } from "./keyboard/stray-presses.ts";
import { layOutRecords } from "./session/session.ts";
import { archiveStorage } from "./storage/archived-storage.ts";

// Imported before everything else: other modules read the storage as soon as they are there.
archiveStorage();
ignoreStrayPresses();
try {
  layOutRecords();
} catch (failure) {
  // They stay where they are, and the next page tries again.
  console.error(failure);
}
