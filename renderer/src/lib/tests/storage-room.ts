import { stored } from "../stored.ts";

/** Tries a write again after giving up data that no page reads and the next content sync brings back. */
export function withRoom(write: () => boolean) {
  if (write()) return true;
  stored.contentRelationships.remove();
  stored.contentItemIndex.remove();
  return write();
}
