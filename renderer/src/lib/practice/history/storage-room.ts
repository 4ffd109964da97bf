import { stored } from "~/lib/stored.ts";

/** Tries a write again after giving up data that no page reads and that returns with the next new subject. */
export function withRoom(write: () => boolean) {
  if (write()) return true;
  stored.contentRelationships.remove();
  stored.contentItemIndex.remove();
  return write();
}
