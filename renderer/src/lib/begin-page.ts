import { archiveStorage } from "./archived-storage.ts";
import { layOutRecords } from "./session.ts";
import { ignoreStrayPresses } from "./stray-presses.ts";

// Imported before everything else: other modules read the storage as soon as they are there.
archiveStorage();
ignoreStrayPresses();
try {
  layOutRecords();
} catch (failure) {
  // They stay where they are, and the next page tries again.
  console.error(failure);
}
