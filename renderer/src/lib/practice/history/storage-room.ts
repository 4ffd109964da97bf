import { giveUpDamaged } from "~/lib/storage/storage.ts";
import { stored } from "~/lib/storage/stored.ts";
import { giveUpPhotos } from "~/lib/tutor/kept-conversations.ts";

/**
 * Tries a write again after giving up data that no page reads and that returns with the next new subject,
 * then the photos that the student has shown to the tutor, and at last what can't be read.
 */
export function withRoom(write: () => boolean) {
  if (write()) return true;
  stored.contentRelationships.remove();
  stored.contentItemIndex.remove();
  return write() || (giveUpPhotos() && write()) || (giveUpDamaged() && write());
}
