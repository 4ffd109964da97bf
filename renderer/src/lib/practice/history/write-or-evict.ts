import { dropDamagedCopies } from "~/lib/storage/storage.ts";
import { stored } from "~/lib/storage/stored.ts";
import { dropPhotos } from "~/lib/tutor/kept-conversations.ts";

/**
 * Writes, and if the storage is full, frees space and tries again. First it removes data that is downloaded again
 * with the next subject, then the photos in tutor conversations, and at last damaged values.
 */
export function writeOrEvict(write: () => boolean) {
  if (write()) return true;
  stored.contentRelationships.remove();
  stored.contentItemIndex.remove();
  return write() || (dropPhotos() && write()) || (dropDamagedCopies() && write());
}
