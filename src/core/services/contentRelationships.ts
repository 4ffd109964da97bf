import { stored } from "~/lib/storage/stored.ts";
import type { ContentItemIndexEntry } from "~/lib/subjects/content-graph.ts";

interface RelatedResource extends ContentItemIndexEntry {
  relationshipType: string;
}

/** Returns the content that is related to a record, in either direction of the relationship. */
export function getRelatedResources(localId: string): RelatedResource[] {
  const index = stored.contentItemIndex.read();
  const item = Object.keys(index).find((id) => index[id]?.localId === localId);
  const related = new Map<string, RelatedResource>();
  for (const { from, to, type } of stored.contentRelationships.read()) {
    const other = from === item ? to : to === item ? from : "";
    const entry = index[other];
    if (entry && !related.has(other)) related.set(other, { ...entry, relationshipType: type });
  }
  return [...related.values()];
}

export const getRelatedOfType = (localId: string, contentType: string) =>
  getRelatedResources(localId).filter((related) => related.contentType === contentType);
